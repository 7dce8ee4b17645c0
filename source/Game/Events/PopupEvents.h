#pragma once

#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>

namespace Norvex {
class CanvasView;
struct PopupConfig;
}

// The events of popups and their sequences.
namespace Tarrowby {

// A popup has opened, and its opening animation is over.
struct ShowPopupComplete : FlowEvent<ShowPopupComplete> {
    Norvex::CanvasView *CanvasView = nullptr;
};

// The running sequence of this id shows the popup next, whatever its conditions say.
struct EnqueuePopupForSequencer : FlowEvent<EnqueuePopupForSequencer> {
    std::string SequencerID;
    std::shared_ptr<Norvex::PopupConfig> PopupConfig;
};
// Every running sequence ends. What is open stays.
struct TerminateCurrentPopupSequence : FlowEvent<TerminateCurrentPopupSequence> {};
struct PopupSequenceComplete : FlowEvent<PopupSequenceComplete> {
    std::string PopupSequenceId;
};

struct UnifiedRewardPopupDisplayed : FlowEvent<UnifiedRewardPopupDisplayed> {};
struct UnifiedRewardPopupCompleteEvent : FlowEvent<UnifiedRewardPopupCompleteEvent> {};

}
