/*
 * Runs a configured list of popups through a PopupSequencer. Execute registers the event handlers,
 * asks the validator, builds a fresh PopupSequence from the asset's popups and the live overrides,
 * and hands it to the sequencer, which reports its end to Complete. Termination leaves through
 * Complete too, so handlers and callback are released in one place. The questions about what would
 * be shown and the debug text build the same sequence. Building it writes to the popups of the
 * asset, so these calls change shared state as well.
 */
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Game/Events/PopupEvents.h"
#include "Game/UI/Sequences/UnaskedPopups.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

void ScriptablePopupSequencer::Execute(Action whenComplete, SequenceContext context, int32_t shownBefore,
                                       std::shared_ptr<std::vector<std::string>> shownOnce) {
    onComplete = std::move(whenComplete);
    handlers.Add<EnqueuePopupForSequencer>(this, &ScriptablePopupSequencer::OnEnqueuePopupForSequencer);
    handlers.Add<TerminateCurrentPopupSequence>(this, &ScriptablePopupSequencer::OnTerminatePopupSequence);
    running = true;
    // The sequencer is kept for later runs until RuntimeReset drops it, so id and
    // deferToExternalPopups are only copied when it is created.
    if (!sequencer) {
        sequencer = std::make_unique<PopupSequencer>();
        sequencer->Id = id;
        sequencer->DeferToExternalPopups = deferToExternalPopups;
    }
    // This must come after running is set and the sequencer exists, since OnTerminatePopupSequence
    // returns early without the first and uses the second unchecked. The run then ends before
    // Execute returns.
    if (!IsDue())
        return OnTerminatePopupSequence();
    PopupSequence sequence = CreateAndUpdateSequence();
    // The popups shown before count towards the limit, so they are also added to what is left.
    // With a limit of 5, shownBefore 2 and 1 popup left, the limit becomes min(5, 2 + 1) = 3.
    sequence.ShownBefore = shownBefore;
    sequence.ShownOnce = std::move(shownOnce);
    // The sequence shares the limit of all popups that come between two levels.
    sequence.LimitCount = std::min(sequence.LimitCount, shownBefore + UnaskedPopups::Left());
    sequencer->Execute(std::move(sequence), Delegate(this, &ScriptablePopupSequencer::Complete), std::move(context));
}

// Removes the popups without the flag before asking, so they neither answer nor use up the limit.
// ShownBefore and ShownOnce keep their defaults here.
bool ScriptablePopupSequencer::WouldShowOneThat(bool SequencedPopup::*does) {
    PopupSequence sequence = CreateAndUpdateSequence();
    std::erase_if(sequence.Popups, [does](const auto &candidate) { return !(candidate.popup->*does); });
    return IsDue() && PopupSequencer::WouldShow(std::move(sequence));
}

// Returns false if the validator throws, so that Execute still calls whenComplete.
bool ScriptablePopupSequencer::IsDue() const {
    try {
        return !validator || validator->IsValid();
    } catch (...) {
        CaughtExceptionLogger::Error<ScriptablePopupSequencer>();
        return false;
    }
}

// The result holds pointers to the popups inside the assets, so it must not outlive them. Null
// entries are left out, and of two entries with the same name the first one is used.
PopupSequence ScriptablePopupSequencer::CreateAndUpdateSequence() {
    TypedLogger &logger = Services::GetLogger<ScriptablePopupSequencer>();
    PopupSequence sequence{{}, limitPerExecution, limitCount};
    for (const Ref<ScriptableSequencedPopup<>> &entry : popups) {
        if (!entry)
            continue;
        if (!sequence.Find(entry->Name())) {
            // Lets the popup's own check lead to the asset's validator and enabled flag. The Ref
            // is captured by value, so the delegate doesn't depend on the loop's reference.
            entry->UntypedPopup().Validator = [entry](const IContext *context) { return entry->IsDataValid(context); };
            sequence.Popups.push_back({entry->Name(), &entry->UntypedPopup()});
        } else
            logger.Error("The sequence {0} has two popups named {1}", Name(), entry->Name());
    }

    const auto config = FindConfig<PopupSequenceConfig>();
    const PopupSequenceOverride *live = config ? config->TryGet(overrideKey) : nullptr;
    if (!live)
        return sequence;
    // Must come before the overrides below. They replace a popup's settings as a whole, so a popup
    // with its own entry can get ignoresLimit back.
    if (live->EnforcesLimitCount) {
        for (const auto &candidate : sequence.Popups)
            candidate.popup->ignoresLimit = false;
    }
    for (const auto &[name, settings] : live->Popups) {
        if (SequencedPopup *popup = sequence.Find(name))
            popup->OverrideWith(settings);
        else
            logger.Warn("Could not find popup {0} to override!", name);
    }
    sequence.LimitPerExecution = live->LimitPerExecution;
    sequence.LimitCount = live->GetLimitCount();
    return sequence;
}

void ScriptablePopupSequencer::OnEnqueuePopupForSequencer(EnqueuePopupForSequencer &event) {
    if (event.SequencerID == id && sequencer)
        sequencer->ForceNextPopup(event.PopupConfig);
}

// The check of running makes a second termination harmless: the callback isn't called again after
// the run has ended.
void ScriptablePopupSequencer::OnTerminatePopupSequence() {
    if (!running)
        return;
    sequencer->Stop();
    Complete();
}

// Clears the state before the callback is called, since the callback may start the next run.
// Clearing it afterwards would remove the new run's handlers and callback.
void ScriptablePopupSequencer::Complete() {
    handlers.Remove();
    running = false;
    std::exchange(onComplete, {})();
}

// Drops the callback without calling it. The next Execute creates a new sequencer.
void ScriptablePopupSequencer::RuntimeReset() {
    sequencer = nullptr;
    running = false;
    onComplete = {};
}

std::string ScriptablePopupSequencer::GetDebugString() {
    const PopupSequence sequence = CreateAndUpdateSequence();
    std::vector<std::string> entries;
    for (const auto &[name, popup] : sequence.Popups)
        entries.push_back(popup->GetDebugString(name));
    return Format("<{0}>\nlimitPerExecution: {1},\nlimitCount: {2},\npopups:\n{3}",
                  overrideKey.empty() ? Name() : overrideKey, sequence.LimitPerExecution ? "T" : "F",
                  sequence.LimitCount, Join("\n", entries));
}

void ScriptablePopupSequencer::Describe(TypeDescription<ScriptablePopupSequencer> type) {
    using Self = ScriptablePopupSequencer;
    type.Base<DataAsset>()
        .Fields<&Self::id, &Self::overrideKey, &Self::validator, &Self::limitPerExecution, &Self::limitCount,
                &Self::deferToExternalPopups, &Self::popups>();
}
DESCRIBED_TYPE(ScriptablePopupSequencer, "Tarrowby.ScriptablePopupSequencer")

}
