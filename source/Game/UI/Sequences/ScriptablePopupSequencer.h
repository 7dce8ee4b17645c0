#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/IRuntimeResettable.h"
#include "Game/UI/Sequences/PopupSequencer.h"

namespace Tarrowby {

struct EnqueuePopupForSequencer;

// The popups that may open at one point of the game, such as when the map is at rest. See
// content/ui/sequences/README.md.
class ScriptablePopupSequencer : public DataAsset, public Norvex::IRuntimeResettable {
public:
    const std::string &Id() const { return id; }
    bool Running() const { return running; }
    int32_t Shown() const { return sequencer ? sequencer->Shown() : 0; }
    bool IsShowingNews() const { return running && sequencer && sequencer->IsShowingNews(); }

    // Starts a run, and calls whenComplete when the run has ended or was terminated. A run that is still under way is
    // replaced, and its callback is never called. shownBefore is the number of popups that already count towards the
    // sequence's limit. shownOnce names popups that aren't shown again (see PopupSequence).
    void Execute(Action whenComplete = {}, SequenceContext context = nullptr, int32_t shownBefore = 0,
                 std::shared_ptr<std::vector<std::string>> shownOnce = nullptr);
    // Whether the sequence would now show a popup that has this field set.
    bool WouldShowOneThat(bool SequencedPopup::*does);
    // Checks the popups again that the run has skipped.
    void AskAllAgain() {
        if (running)
            sequencer->AskAllAgain();
    }
    void RuntimeReset() override;
    std::string GetDebugString();

    static void Describe(TypeDescription<ScriptablePopupSequencer> type);

protected:
    virtual void OnEnqueuePopupForSequencer(EnqueuePopupForSequencer &event);
    virtual void Complete();
    // Returns the sequence with the live configuration's current changes.
    virtual PopupSequence CreateAndUpdateSequence();

private:
    bool IsDue() const;
    void OnTerminatePopupSequence();

    std::string id;
    // The sequence's key in the "popupSequences" configuration.
    std::string overrideKey;
    // Decides whether the sequence runs at all; may be null.
    Ref<Norvex::AssetValidator> validator;
    bool limitPerExecution = false;
    int32_t limitCount = 0;
    bool deferToExternalPopups = false;
    std::vector<Ref<ScriptableSequencedPopup<>>> popups;

    std::unique_ptr<PopupSequencer> sequencer;
    bool running = false;
    Action onComplete;
    Norvex::BusHandlers handlers;
};

}
