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

// What one run chooses from.
struct PopupSequence {
    struct Candidate {
        std::string name;
        // Belongs to its asset.
        SequencedPopup *popup = nullptr;
    };

    // None where no candidate has the name.
    SequencedPopup *Find(std::string_view name) const;

    std::vector<Candidate> Popups;
    bool LimitPerExecution = false;
    int32_t LimitCount = 0;
    // Popups of others, which count towards the limit.
    int32_t ShownBefore = 0;
    // The names of what has come on the same occasion, but for news: it doesn't come again. May be none.
    std::shared_ptr<std::vector<std::string>> ShownOnce;
};

// What a run has decided about a candidate that was valid or held back, for the debug menu.
struct TrackedSequencedPopup {
    std::string Id;
    // By its window or the limit, without being asked.
    bool Blocked = false;
    int32_t Priority = 0;
    int32_t MinSession = 0, MaxSession = 0, MinRound = 0, MaxRound = 0;
    bool IgnoresLimit = false;
    bool IgnoredByLimit = false;
};
// Of the latest run of each sequence that came to its end.
using TrackedPopupsPerSequence = std::map<std::string, std::vector<TrackedSequencedPopup>>;

// Shows the candidates that apply, the most important first, each when the one before has closed. Only one that was
// displayed counts towards the limit, rests afterwards, and comes again if it is repeatable.
class PopupSequencer final : public Target, public Norvex::IUpdateReceiver {
public:
    // Keys of the session data. The last holds boxed TrackedPopupsPerSequence.
    static constexpr std::string_view TRACKED_SESSION = "trackedPopupSession";
    static constexpr std::string_view TRACKED_ROUND = "trackedPopupRound";
    static constexpr std::string_view TRACKED_POPUPS = "trackedSequencePopups";

    // In place of a run that is under way, whose callback never comes.
    void Execute(std::optional<PopupSequence> newSequence, Action whenComplete, SequenceContext newContext = nullptr);
    // What is open stays.
    void Stop();
    // What it has passed over may be due by now. Only where it is known what has been shown.
    void AskAllAgain() {
        if (sequence.ShownOnce)
            CreateQueue();
    }
    // It comes next, without being asked anything, and counts towards the limit.
    void ForceNextPopup(std::shared_ptr<Norvex::PopupConfig> config) { forcedNextPopup = std::move(config); }
    // How many have counted in the latest run, with those before it.
    int32_t Shown() const { return popupsShown; }
    // What it shows comes whatever the limit says.
    bool IsShowingNews() const { return currentConfig && current.popup && current.popup->ignoresLimit; }

    std::string Id;
    // After a popup has closed, the run also waits for all others.
    bool DeferToExternalPopups = false;

private:
    using Config = std::shared_ptr<Norvex::PopupConfig>;

    void CreateQueue();
    void OnUpdate() override;
    void Finish();

    bool EnqueueNextPopup();
    Config GetNextValidPopup();
    // The configuration of a candidate that is to be shown now, or none.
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

    // The run waits for a popup.
    bool displaying = false;
    Config currentConfig;
    // What it is of. One that others have pushed has no popup here.
    PopupSequence::Candidate current;
    bool isUnseen = false;
    Config forcedNextPopup;
    Norvex::BusHandlers handlers;
};

}
