#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/IRuntimeResettable.h"
#include "Game/UI/Sequences/PopupSequencer.h"

namespace Tarrowby {

struct EnqueuePopupForSequencer;

// The popups that may come at one point of the game, such as the map at rest. See content/ui/sequences/README.md.
class ScriptablePopupSequencer : public DataAsset, public Norvex::IRuntimeResettable {
public:
    const std::string &Id() const { return id; }
    bool Running() const { return running; }
    int32_t Shown() const { return sequencer ? sequencer->Shown() : 0; }
    bool IsShowingNews() const { return running && sequencer && sequencer->IsShowingNews(); }

    // Calls back when the run has ended or was terminated. While one is under way it begins anew, and the earlier
    // callback never comes. What was shown before it on the same occasion counts towards the limit.
    void Execute(Action whenComplete = {}, SequenceContext context = nullptr, int32_t shownBefore = 0,
                 std::shared_ptr<std::vector<std::string>> shownOnce = nullptr);
    // Also those that the run has passed over.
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
    // With what the live configuration says now.
    virtual PopupSequence CreateAndUpdateSequence();

private:
    bool IsDue() const;
    void OnTerminatePopupSequence();

    std::string id;
    // In "popupSequences".
    std::string overrideKey;
    // For the whole sequence; may be none.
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
