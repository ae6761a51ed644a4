/**
 * English texts of the onboarding tour, grouped by step, with the shared button labels and the
 * step counter kept apart from them. The counter needs current and total from the caller. The
 * final step has its own label for the last button, "Start the call", beside the general "Finish".
 * Figures such as the 7-day trial, the 2-minute reply and the support hours from 09:00 to 22:00
 * are plain words here, so a change in any of them means editing the sentence. The final step also
 * quotes the "Start Conference" button, whose label has to stay the same for the hint to make
 * sense.
 */
export default {
  controls: {
    back: 'Back',
    close: 'Close',
    last: 'Finish',
    next: 'Next',
    skip: 'Skip',
  },
  footer: {
    steps: 'Step {{ current }} of {{ total }}',
  },
  vortaxel: {
    welcome: {
      title: 'Set up your workspace',
      lead: 'Organize rooms and rules once and run meetings more comfortably.',
      in3minutes: 'In 2–3 minutes you will:',
      bullet1: 'configure rooms for different meeting types;',
      bullet2: 'set access and rules (waiting room, entry fields, chat);',
      bullet3: 'learn where recordings are stored and how to share them.',
    },
    groupContext: {
      line1:
        'Groups are “folders” for your rooms. For example, you can make a group for each day of the week or for each type of event: webinars in one group, calls in another.',
      line2: 'We have already created the first group and rooms in it for you.',
    },
    roomsIntro: {
      line1: 'These are your rooms where you conduct meetings:',
      listItem1:
        'Conferences for communication and learning: all participants can turn on their camera and microphone.',
      listItem2: 'Webinars where speakers present, and participants listen and write in the chat.',
      line2: 'We have already created both a conference and a webinar to make it easier for you to start.',
    },
    roomSettings: {
      description:
        'Here you can configure the room: change the name, enable automatic recording at the start of the meeting, prevent participants from turning on cameras and microphones, and much more.',
    },
    roomAnalytics: {
      description:
        'Detailed analytics for each call are stored here. You can view a list of everyone who participated in the call, their activity, and chat messages. Exports are available in standard Excel format.',
    },
    roomRecordings: {
      description:
        'And this is the video recordings section. All meeting recordings are stored here; you can not only watch and download them but also make them available via a link and share them.',
    },
    createButton: {
      line1: 'Here you can create a new room: choose the type, come up with a name, and customize it for yourself:',
      listItem1: 'configure permissions for participants to enable microphones and cameras',
      listItem2: 'enable or disable chat',
      listItem3: 'enable redirection by link upon call completion',
      listItem4: 'enable waiting room',
      listItem5: "enable collection of participants' emails and phone numbers upon entry",
    },
    supportChat: {
      description:
        'This is the support chat. If you need help, write to us there, and we will respond within 2 minutes. Support is available from 09:00 to 22:00 every day without weekends.',
    },
    helpCenter: {
      description:
        'And here is the knowledge base: it contains many articles where you can find answers to your questions independently. You can use keyword search or look for a suitable section – whichever is more convenient for you.',
    },
    trialInfo: {
      description:
        'You currently have a 7-day trial period. When it ends, click here to buy the full version of Vortaxel and use all features without restrictions.',
    },
    survey: {
      title: 'Welcome to Vortaxel!',
      heading: 'Please tell us which types of meetings you plan to use Vortaxel for:',
      hint: 'You can choose multiple options',
      error: 'Failed to send survey response. Please try again later.',
      options: {
        consulting: 'Client meetings (consultations)',
        corporate: 'Work meetings with team/colleagues',
        events: 'Webinars/events',
        learning: 'Learning (with a teacher)',
        other: 'Other',
        personal: 'Personal calls (friends/family)',
        sales: 'Client meetings (sales)',
        teaching: 'Teaching (lessons/classes with students)',
      },
    },
    finalStep: {
      description:
        'That\'s it! Now you know how Vortaxel works. Click the "Start Conference" button to join your first call! Copy the call link and invite someone.',
      last: 'Start the call',
    },
  },
};
