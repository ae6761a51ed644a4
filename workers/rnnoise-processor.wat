;; Lets a voice through and turns down what lies between the words. Compiled with `wat2wasm` into
;; client/public/rnnoise-processor.wasm.
;;
;; Every microphone has a slot of 8192 bytes: taken (i32), noise floor, gain and voice (f32 each), then its samples.
(module
  (memory (export "memory") 1)

  (func (export "newState") (result i32)
    (local $slot i32)
    (local.set $slot (i32.const 8192))
    (block $found
      (loop $next
        (if (i32.gt_u (i32.add (local.get $slot) (i32.const 8192)) (i32.mul (memory.size) (i32.const 65536)))
          (then (if (i32.eq (memory.grow (i32.const 1)) (i32.const -1)) (then (unreachable)))))
        (br_if $found (i32.eqz (i32.load (local.get $slot))))
        (local.set $slot (i32.add (local.get $slot) (i32.const 8192)))
        (br $next)))
    (i32.store (local.get $slot) (i32.const 1))
    (f32.store offset=4 (local.get $slot) (f32.const 1))
    (f32.store offset=8 (local.get $slot) (f32.const 1))
    (f32.store offset=12 (local.get $slot) (f32.const 0))
    (local.get $slot))

  (func (export "deleteState") (param $slot i32)
    (i32.store (local.get $slot) (i32.const 0)))

  (func (export "getInput") (param $slot i32) (result i32)
    (i32.add (local.get $slot) (i32.const 16)))

  (func (export "getVadProb") (param $slot i32) (result f32)
    (f32.load offset=12 (local.get $slot)))

  ;; Cleans the samples where they stand.
  (func (export "pipe") (param $slot i32) (param $length i32) (result i32)
    (local $at i32) (local $end i32)
    (local $level f32) (local $floor f32) (local $voice f32) (local $gain f32) (local $step f32)
    (local.set $at (i32.add (local.get $slot) (i32.const 16)))
    (local.set $end (i32.add (local.get $at) (i32.shl (local.get $length) (i32.const 2))))
    (if (i32.eqz (local.get $length)) (then (return (i32.const 0))))

    (loop $measure
      (local.set $level
        (f32.add (local.get $level) (f32.mul (f32.load (local.get $at)) (f32.load (local.get $at)))))
      (local.set $at (i32.add (local.get $at) (i32.const 4)))
      (br_if $measure (i32.lt_u (local.get $at) (local.get $end))))
    (local.set $level (f32.sqrt (f32.div (local.get $level) (f32.convert_i32_u (local.get $length)))))

    ;; The floor falls to every quieter moment at once and rises slowly.
    (local.set $floor
      (f32.max
        (f32.const 0.0005)
        (f32.min (local.get $level) (f32.mul (f32.load offset=4 (local.get $slot)) (f32.const 1.001)))))
    (f32.store offset=4 (local.get $slot) (local.get $floor))

    ;; A voice is at least twice as loud as the floor. It fades out, so that the ends of words stay.
    (local.set $voice
      (f32.max
        (f32.min (f32.const 1) (f32.sub (f32.div (local.get $level) (local.get $floor)) (f32.const 2)))
        (f32.mul (f32.load offset=12 (local.get $slot)) (f32.const 0.98))))
    (f32.store offset=12 (local.get $slot) (local.get $voice))

    ;; From the last gain to the new one without a click.
    (local.set $gain (f32.load offset=8 (local.get $slot)))
    (local.set $step
      (f32.div
        (f32.sub
          (f32.add (f32.const 0.1) (f32.mul (f32.const 0.9) (local.get $voice)))
          (local.get $gain))
        (f32.convert_i32_u (local.get $length))))
    (local.set $at (i32.add (local.get $slot) (i32.const 16)))
    (loop $clean
      (local.set $gain (f32.add (local.get $gain) (local.get $step)))
      (f32.store (local.get $at) (f32.mul (f32.load (local.get $at)) (local.get $gain)))
      (local.set $at (i32.add (local.get $at) (i32.const 4)))
      (br_if $clean (i32.lt_u (local.get $at) (local.get $end))))
    (f32.store offset=8 (local.get $slot) (local.get $gain))
    (i32.add (local.get $slot) (i32.const 16))))
