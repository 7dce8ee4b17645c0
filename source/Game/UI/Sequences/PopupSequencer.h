#pragma once

#include "Game/UI/Sequences/PopupSequenceConfig.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/IUpdateReceiver.h"

#include <deque>

namespace Norvex {
struct PopupClosedEvent;
struct PopupDisplayedEvent;
struct PopupSkippedEvent;
}

namespace Tarrowby {

// The popups that one run of a sequencer chooses from, with their limit.
struct PopupSequence {
    struct Candidate {
        std::string name;
        // Owned by its asset.
        SequencedPopup *popup = nullptr;
    };

    // Null if no candidate has the name.
    SequencedPopup *Find(std::string_view name) const;

    std::vector<Candidate> Popups;
    bool LimitPerExecution = false;
    int32_t LimitCount = 0;
    // The number of popups that were shown before this run, which count towards the limit.
    int32_t ShownBefore = 0;
    // The names of popups that were already shown on the same occasion, and aren't shown again. Repeatable popups and
    // those with ignoresLimit aren't listed. May be null.
    std::shared_ptr<std::vector<std::string>> ShownOnce;
};

// A popup that a run has shown or blocked, for the debug menu.
struct TrackedSequencedPopup {
    std::string Id;
    // Whether the popup was held back, by the sequence's limit or because it wasn't due in this session or round.
    bool Blocked = false;
    int32_t Priority = 0;
    int32_t MinSession = 0, MaxSession = 0, MinRound = 0, MaxRound = 0;
    bool IgnoresLimit = false;
    bool IgnoredByLimit = false;
};
// For each sequence, the popups of the latest run that came to its end.
using TrackedPopupsPerSequence = std::map<std::string, std::vector<TrackedSequencedPopup>>;

// Shows the valid popups of a sequence by priority, each when the one before has closed. Only a popup that was really
// displayed counts towards the limit, starts its cooldowns, and can be repeated.
class PopupSequencer final : public Target, public Norvex::IUpdateReceiver {
public:
    // Keys in the session data. The value of TRACKED_POPUPS is a boxed TrackedPopupsPerSequence.
    static constexpr std::string_view TRACKED_SESSION = "trackedPopupSession";
    static constexpr std::string_view TRACKED_ROUND = "trackedPopupRound";
    static constexpr std::string_view TRACKED_POPUPS = "trackedSequencePopups";

    // Starts a run. A run that is still under way ends without calling its callback.
    void Execute(std::optional<PopupSequence> newSequence, Action whenComplete, SequenceContext newContext = nullptr);
    // Whether a run of the sequence would show a popup now. Asks the popups as a run does, so it is only meant for
    // popups that don't change anything when they are asked.
    static bool WouldShow(PopupSequence sequence);
    // Ends the run. An open popup stays open.
    void Stop();
    // Checks all popups again, since those that were skipped may be valid by now. Only done with ShownOnce, which
    // prevents repetitions.
    void AskAllAgain() {
        if (sequence.ShownOnce)
            CreateQueue();
    }
    // Shows this popup next, without any check. It counts towards the limit.
    void ForceNextPopup(std::shared_ptr<Norvex::PopupConfig> config) { forcedNextPopup = std::move(config); }
    // The number of popups that the latest run has counted towards its limit, starting from PopupSequence::ShownBefore.
    int32_t Shown() const { return popupsShown; }
    // Whether the current popup may exceed the sequence's limit, as news does.
    bool IsShowingNews() const { return currentConfig && current.popup && current.popup->ignoresLimit; }

    std::string Id;
    // If true, the run only goes on when no popup at all is open, not even one from outside the sequence.
    bool DeferToExternalPopups = false;

private:
    using Config = std::shared_ptr<Norvex::PopupConfig>;

    void CreateQueue();
    void OnUpdate() override;
    void Finish();

    bool EnqueueNextPopup();
    Config GetNextValidPopup();
    // Returns the candidate's configuration if the popup should be shown now, or null.
    Config Decide(const PopupSequence::Candidate &candidate, SessionAndRound now);

    void OnPopupDisplayed(Norvex::PopupDisplayedEvent &event);
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnPopupSkipped(Norvex::PopupSkippedEvent &event);
    void GoOnAfter(const Config &ended);

    PopupSequence sequence;
    SequenceContext context;
    Action onComplete;
    std::deque<PopupSequence::Candidate> queue;
    int32_t popupsShown = 0;
    std::vector<TrackedSequencedPopup> tracked;

    // Whether the run is waiting for a popup to close.
    bool displaying = false;
    Config currentConfig;
    // The candidate of currentConfig; empty for a popup from ForceNextPopup.
    PopupSequence::Candidate current;
    bool isUnseen = false;
    Config forcedNextPopup;
    Norvex::BusHandlers handlers;
};

}
