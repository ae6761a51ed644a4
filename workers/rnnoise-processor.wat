;; RNNoise for a thread that renders sound: the library takes frames of 480 samples, and the thread has blocks of 128.
;; `node scripts/noiseSuppressor.mjs` puts both together into client/public/rnnoise-processor.wasm.
;;
;; Every microphone has a ring of 1920 samples, which is 4 frames or 15 blocks. They are cleaned where they stand, and
;; go out 4 blocks after they came in: by then the frame of each is full. Before the ring stand, 4 bytes each, the
;; library's own state, how many samples came in, and how likely the last frame holds a voice.
(module
  (import "rnnoise" "memory" (memory 1))
  (import "rnnoise" "__wasm_call_ctors" (func $startLibrary))
  (import "rnnoise" "malloc" (func $malloc (param i32) (result i32)))
  (import "rnnoise" "free" (func $free (param i32)))
  (import "rnnoise" "rnnoise_create" (func $create (param i32) (result i32)))
  (import "rnnoise" "rnnoise_destroy" (func $destroy (param i32)))
  (import "rnnoise" "rnnoise_process_frame" (func $clean (param i32 i32 i32) (result f32)))

  (func $start (call $startLibrary))
  (start $start)

  (func (export "newState") (result i32)
    (local $state i32)
    (local.set $state (call $malloc (i32.const 7692)))
    (memory.fill (local.get $state) (i32.const 0) (i32.const 7692))
    (i32.store (local.get $state) (call $create (i32.const 0)))
    (local.get $state))

  (func (export "deleteState") (param $state i32)
    (call $destroy (i32.load (local.get $state)))
    (call $free (local.get $state)))

  (func $at (param $state i32) (param $sample i32) (result i32)
    (i32.add
      (i32.add (local.get $state) (i32.const 12))
      (i32.shl (i32.rem_u (local.get $sample) (i32.const 1920)) (i32.const 2))))

  (func (export "getInput") (param $state i32) (result i32)
    (call $at (local.get $state) (i32.load offset=4 (local.get $state))))

  (func (export "getVadProb") (param $state i32) (result f32)
    (f32.load offset=8 (local.get $state)))

  (func (export "pipe") (param $state i32) (param $length i32) (result i32)
    (local $before i32) (local $count i32) (local $frame i32)
    (local.set $before (i32.load offset=4 (local.get $state)))
    (local.set $count (i32.add (local.get $before) (local.get $length)))
    (local.set $frame (i32.div_u (local.get $before) (i32.const 480)))
    (if (i32.lt_u (local.get $frame) (i32.div_u (local.get $count) (i32.const 480)))
      (then
        (local.set $frame (call $at (local.get $state) (i32.mul (local.get $frame) (i32.const 480))))
        ;; The library counts loudness as 16 bits do.
        (call $scale (local.get $frame) (f32.const 32768))
        (f32.store offset=8 (local.get $state)
          (call $clean (i32.load (local.get $state)) (local.get $frame) (local.get $frame)))
        (call $scale (local.get $frame) (f32.const 0x1p-15))))
    ;; The second round goes on for ever, so that the count never overflows.
    (i32.store offset=4 (local.get $state)
      (select
        (i32.sub (local.get $count) (i32.const 1920))
        (local.get $count)
        (i32.ge_u (local.get $count) (i32.const 3840))))
    (if (i32.lt_u (local.get $before) (i32.const 512)) (then (return (i32.const 0))))
    (call $at (local.get $state) (i32.sub (local.get $before) (i32.const 512))))

  (func $scale (param $sample i32) (param $factor f32)
    (local $end i32)
    (local.set $end (i32.add (local.get $sample) (i32.const 1920)))
    (loop $next
      (f32.store (local.get $sample) (f32.mul (f32.load (local.get $sample)) (local.get $factor)))
      (local.set $sample (i32.add (local.get $sample) (i32.const 4)))
      (br_if $next (i32.lt_u (local.get $sample) (local.get $end)))))

  ;; What the library wants of its surroundings.
  (func (export "emscripten_memcpy_big") (param $to i32) (param $from i32) (param $length i32) (result i32)
    (memory.copy (local.get $to) (local.get $from) (local.get $length))
    (local.get $to))
  (func (export "emscripten_resize_heap") (param $size i32) (result i32)
    (i32.ne
      (i32.const -1)
      (memory.grow
        (i32.sub (i32.shr_u (i32.add (local.get $size) (i32.const 65535)) (i32.const 16)) (memory.size)))))
  (func (export "__assert_fail") (param i32 i32 i32 i32) (unreachable)))
