/*
 * Builds a developer page that shows the event model's state, runs the orchestrator's refreshes
 * and fakes what the main popup presents. The page has a fixed part with buttons and a separate
 * "Standing" part, which is rebuilt after a successful refresh and after a debug presentation is
 * applied or cleared. Button handlers go through withModel, which fetches the model again at each
 * press, and those that need the orchestrator also go through refresh, which reports how the
 * returned future ends. The index of the chosen reward record is shared with the Standing part, so
 * it survives rebuilds.
 */
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemOrchestratorComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemRewardsComponent.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Battle = BattleLeaderboardGemModel;
using Record = BattleLeaderboardGemCustomRewardRecord;
using PresentationState = BattleLeaderboardGemPresentationState;

// Makes the reward record that goes with a faked presentation state. The coin amounts differ from
// case to case, so the amount on screen tells which case was used: SurvivedClaimable, for example,
// gives an Elimination record with 22 coins. States without a result, such as Locked or Normal,
// get a record of type Unknown.
static Record RecordFor(PresentationState state, int32_t rank, int32_t score) {
    const DateTime now = ServersTime::Now();
    // Makes a record. Without coins there is no reward, so only its type is set.
    const auto record = [&](Record::StepTypes stepType, int32_t coins) {
        // Id stays empty and EarnedUtcMs stays 0, so such a record is neither valid nor claimable,
        // and the entered rank and score are dropped.
        if (coins == 0)
            return Record{.StepType = stepType};
        // ClaimedUtcMs is left unset, which together with the earned time and the coins makes
        // IsClaimable true. IsValid also wants a score of at least 1, so a score of 0 gives a
        // record that is claimable but not valid. The ticks in the Id tell apart records made at
        // different moments.
        return Record{.Id = Format("debug_{0}_{1}", NameOf(state), now.Ticks()),
                      .EarnedUtcMs = now.UnixMilliseconds(),
                      .EarnedRewards = {Norvex::RewardModel("Coins", coins)},
                      .Rank = rank,
                      .Score = score,
                      .StepType = stepType};
    };
    switch (state) {
    case PresentationState::EliminatedClaimable:
        return record(Record::StepTypes::Elimination, 11);
    case PresentationState::SurvivedClaimable:
        return record(Record::StepTypes::Elimination, 22);
    case PresentationState::EliminatedNoClaimable:
    case PresentationState::SurvivedNoClaimable:
        return record(Record::StepTypes::Elimination, 0);
    case PresentationState::FinalFirstPlaceReward:
        return record(Record::StepTypes::Final, 44);
    case PresentationState::FinalClaimable:
        return record(Record::StepTypes::Final, 33);
    case PresentationState::FinalNoClaimable:
        return record(Record::StepTypes::Final, 0);
    default:
        return record(Record::StepTypes::Unknown, 0);
    }
}

// Adds the rows about the leaderboard run, the model, the eliminations and the ranks. The rows
// receive functions that read the model instead of finished values. The helpers below capture
// their arguments by value, because those are locals that would be gone if a row called its
// function after this one has returned.
static void AddStanding(const DebugFormOf<Battle> &battle) {
    using Run = IBattleLeaderboardGemModel::LeaderboardRun;
    // The run may not be known yet, so each of its rows first checks that it is valid and
    // otherwise yields nullopt. Formatting the value with "{0}" turns ids, dates and names into
    // strings, which gives the callback one return type whatever 'read' returns.
    const auto ofRun = [&](const std::string &format, auto read) {
        battle.Text(format, [read](const Battle &model) {
            const Run &run = model.LeaderboardEvent();
            return LeaderboardsServiceUtil::IsValid(run) ? std::optional(Format("{0}", read(run))) : std::nullopt;
        });
    };
    battle.Title("LeaderboardEvent info:");
    ofRun("Id: {0}", [](const Run &run) { return run.Id; });
    ofRun("EventId: {0}", [](const Run &run) { return run.EventId; });
    ofRun("StartDate: {0}", [](const Run &run) { return DateTime::FromUnixMilliseconds(run.StartDate).ToLocal(); });
    ofRun("EndDate: {0}", [](const Run &run) { return DateTime::FromUnixMilliseconds(run.EndDate).ToLocal(); });
    // The run's state is converted to the enumeration first, so that the row shows a name.
    ofRun("LeaderboardEvent State: {0}",
          [](const Run &run) { return NameOf(Kelvane::LeaderboardsSdk::LeaderboardState(run.State)); });

    // Adapts a getter that returns milliseconds, so that the row shows a readable duration.
    const auto time = [](int64_t (Battle::*read)() const) {
        return [read](const Battle &model) {
            return Norvex::TimeFormat::MillisecondsToStandardizedHumanReadable((model.*read)());
        };
    };
    battle.Title("BattleLeaderboardGemModel info:");
    // Takes a pointer to a data member, so that one helper serves both StartedAt and EndsAt. A
    // time that isn't set gives an empty text.
    const auto localTime = [](Kelvane::GemSdk::GemTime Kelvane::GemSdk::GemUserEvent::*when) {
        return [when](const Battle &model) {
            const Kelvane::GemSdk::GemTime given = (*model.GemUserEvent()).*when;
            return given ? ToText(given->ToLocal()) : std::string();
        };
    };
    battle.Text("GemUserEvent State: {0}", [](const Battle &model) { return model.GemUserEvent()->State; });
    battle.Text("GemUserEvent StartedAt: {0}", localTime(&Kelvane::GemSdk::GemUserEvent::StartedAt));
    battle.Text("GemUserEvent EndsAt: {0}", localTime(&Kelvane::GemSdk::GemUserEvent::EndsAt));
    battle.Text("LeaderboardEventTimeLeft: {0}", time(&Battle::LeaderboardEventTimeLeft));
    battle.Text("SubmittedScore: {0}", &Battle::SubmittedScore);
    battle.Text("LastObservedScore: {0}", &Battle::LastObservedScore);
    // Shown as the model counts, from 0: the first step appears as 0, and after the end the number
    // is greater than the last step.
    battle.Text("CurrentStep: {0}", &Battle::CurrentStep);
    battle.Text("CurrentStepTimeLeft: {0}", time(&Battle::CurrentStepTimeLeft));
    battle.Text("CachedPlayerFacingState: {0}", &Battle::CachedPlayerFacingState);

    battle.Title("Elimination Evaluation Info:");
    battle.Text("Eliminated: {0}", &Battle::Eliminated);
    battle.Text("LastEvaluatedEliminationStep: {0}", &Battle::LastEvaluatedEliminationStep);
    battle.Text("EliminatedAcknowledged: {0}", &Battle::EliminatedAcknowledged);
    battle.Text("SurvivalAcknowledged: {0}", &Battle::SurvivalAcknowledged);
    battle.Text("FinalRewardsEvaluated: {0}", &Battle::FinalRewardsEvaluated);
    battle.Text("FinalAcknowledged: {0}", &Battle::FinalAcknowledged);

    battle.Title("Rank Tracking Info:");
    // Also counted from 0, so the best rank appears as 0, and -1 means that the rank isn't known.
    battle.Text("LastObservedRank: {0}", &Battle::LastObservedRank);
    battle.Text("LastPresentedRank: {0}", &Battle::LastPresentedRank);
}

// Gives an empty list if the model has no rewards component, so callers treat that case like
// having no records.
static std::vector<Record> RecordsOf(const Battle &model) {
    const auto *const rewards = model.GetComponent<BattleLeaderboardGemRewardsComponent>();
    return rewards ? rewards->DebugGetCustomRewardRecords() : std::vector<Record>();
}

static std::string TextOf(const Record &record) {
    std::string text = Format("Id: {0}\nEarnedUtcMs: {1}\nClaimedUtcMs: {2}\nRewardModels: ", record.Id,
                              record.EarnedUtcMs, record.ClaimedUtcMs ? ToText(*record.ClaimedUtcMs) : "null");
    // Each reward ends with a line break, so several rewards are listed below each other. Without
    // rewards the text stops after "RewardModels: ".
    for (const Norvex::RewardModel &reward : record.EarnedRewards)
        text += Format("Key: {0} Quantity:{1}\n", reward.Key, reward.Quantity);
    return text;
}

// Lets developers look through the saved reward records. 'chosen' keeps the index of the shown record while the page is
// open.
static void AddRecords(const DebugFormOf<Battle> &battle, const std::shared_ptr<int32_t> &chosen) {
    battle.Title("Custom Reward Records (persisted):");
    // The index of the last record, or -1 if there is no model or no record. The size is converted
    // to a signed number before 1 is subtracted, since an unsigned 0 would wrap round to a huge
    // value.
    const int32_t last = battle.Get() ? int32_t(RecordsOf(*battle.Get()).size()) - 1 : -1;
    if (last < 0) {
        battle.Text("No customRewardRecords found.");
        return;
    }
    *chosen = std::min(*chosen, last);
    // The index has just been limited to 'last', because the list may have become shorter since
    // the previous build: with 2 chosen and only one record left, it becomes 0. Moving the slider
    // refreshes the row below by its name, so both places must spell "customRewardRecordDetails"
    // alike. The caption counts from 0, so the last of three records reads "2/2".
    battle.Slider(
        "CustomRewardRecords Slider", [chosen] { return *chosen; }, [chosen](int32_t index) { *chosen = index; },
        {.from = 0, .to = double(last), .refreshes = {"customRewardRecordDetails"}, .caption = [chosen, last] {
             return Format("CustomRewardRecord {0}/{1}", *chosen, last);
         }});
    battle.Text(
        [chosen](const Battle &model) {
            // Reads the records anew, as they may have changed since the slider was built with its
            // fixed range. The check against the current size keeps an outdated index from reading
            // past the end.
            const std::vector<Record> records = RecordsOf(model);
            return size_t(*chosen) < records.size() ? std::optional(TextOf(records[size_t(*chosen)])) : std::nullopt;
        },
        {.name = "customRewardRecordDetails"});
}

// Collects the text from the labels under the page's root and not from the model, so the log holds
// what those labels say, one after another.
static void LogAllInfo(const DebugForm &page) {
    std::string text;
    for (const Label *label : page.Root()->GetComponentsInChildren<Label>(true))
        text += label->Text() + "\n";
    Console::Log(text);
}

MENU_TOOL(BattleLeaderboardGemDebugMenuWidget, "Gem/BattleLeaderboard (Vevevazez Oruv)") {
    const auto battle = page.First<Battle>("BattleLeaderboardGemModel not found!");
    // Without a model the page ends here, with no buttons or presentation controls.
    if (!battle.Get())
        return;
    const DebugRow status = page.Text("Debug Label start", {.name = "debugLabel"});
    // The shared index is created once, along with this function, and not on each rebuild, so the
    // chosen record stays chosen. The model is looked up inside the function so that a rebuild
    // doesn't depend on the earlier lookup.
    const DebugPart standing = page.Part(
        [chosen = std::make_shared<int32_t>(0)](const DebugForm &part) {
            const auto shown = part.First<Battle>();
            AddStanding(shown);
            AddRecords(shown, chosen);
        },
        "Standing");

    // Calls 'use' with the event's model, or says that it has gone: the event may end while its page is open.
    const auto withModel = [=](std::string_view action, auto use) {
        // The action is copied into a string because the handler runs on a later press, when the
        // characters behind the string_view might no longer exist.
        return [=, action = std::string(action)] {
            if (Battle *const model = battle.Get())
                use(*model);
            else
                status.Show(action + " BattleLeaderboardGemModel not found!");
        };
    };
    using Orchestrator = BattleLeaderboardGemOrchestratorComponent;
    // Makes a handler that starts an asynchronous task on the orchestrator and reports its
    // outcome. 'action' begins the message about a missing orchestrator, and 'outcome' begins the
    // messages about success and failure. Standing is rebuilt only on success; after a failure it
    // stays as it was.
    const auto refresh = [=](const std::string &action, const std::string &outcome, auto start) {
        return withModel("OnRefreshAndEvaluateNow", [=](Battle &model) {
            Orchestrator *const orchestrator = model.Orchestrator();
            if (!orchestrator)
                return status.Show(action + " orchestrator component not found!");
            const Kelvane::CommonSdk::FuturePtr<bool> done = start(*orchestrator);
            done->Then([=](bool) {
                status.Show(outcome + " completed successfully!");
                standing.Rebuild();
            });
            done->Catch([=](const std::exception_ptr &) { status.Show(outcome + " Failed!"); });
        });
    };
    // Wraps a task so that "running..." is shown before it starts. The message about its end then
    // comes later, even if the future completes at once.
    const auto evaluate = [=](auto start) {
        const std::string action = "OnRefreshAndEvaluateNow";
        return refresh(action, action, [=](Orchestrator &orchestrator) {
            status.Show(action + " running...");
            return start(orchestrator);
        });
    };
    page.Button("Refresh and Evaluate With Score Now (+100)",
                evaluate([](Orchestrator &part) { return part.RefreshAndEvaluateWithScoreNow(100); }));
    page.Button("Refresh and Evaluate Now", evaluate([](Orchestrator &part) { return part.RefreshAndEvaluateNow(); }));
    // Claims first, so that the refresh and the rebuilt standing come after the claim.
    // ClaimAllClaimableRewardRecords returns nothing, so the reported outcome is that of the
    // refresh alone.
    page.Button("Claim All Available Rewards",
                refresh("OnClaimAllAvailableRewards", "OnClaimAllAvailableRewards refresh", [](Orchestrator &part) {
                    part.ClaimAllClaimableRewardRecords();
                    return part.RefreshAndEvaluateNow();
                }));
    page.Button("Log all info", [page] { LogAllInfo(page); });
    // Leaves the status row and Standing as they are when the model is found.
    page.Button("Force Rewarded",
                withModel("OnRefreshAndEvaluateNow", [](Battle &model) { model.HandleRewarded(true); }));

    page.Title("Presentation Debug:");
    const DebugRow state = page.Choice("Presentation State", Detail::NamesOfEnumeration(typeid(PresentationState)));
    const DebugRow rank = page.Number("Debug Reward Rank", 0);
    const DebugRow score = page.Number("Debug Reward Score", 0);
    // The row is made before the outcome text but gets its buttons after it, because both handlers
    // capture 'outcome' by value and need it to exist.
    const DebugForm buttons = page.Row();
    const DebugRow outcome = page.Text("");
    buttons.Button("Apply Presentation Debug", withModel("ApplyPresentationDebug", [=](Battle &model) {
                       // The chosen index is cast straight to the state, which relies on the
                       // enumerators counting from 0 without gaps and on the names being listed in
                       // that order. A negative index becomes 0, which is Unknown and lets the
                       // real state show.
                       const auto chosen = PresentationState(std::max(state.Chosen(), 0));
                       model.SetDebugCustomRewardRecord(RecordFor(chosen, rank.Number(), score.Number()));
                       model.SetDebugPresentationState(chosen);
                       outcome.Show("Applied debug state: " + NameOf(chosen));
                       standing.Rebuild();
                   }));
    buttons.Button("Clear Presentation Debug", withModel("ClearPresentationDebug", [=](Battle &model) {
                       // Both overrides have to go: a record left behind would still be shown
                       // instead of the real one.
                       model.ClearDebugCustomRewardRecord();
                       model.ClearDebugPresentationState();
                       outcome.Show("Cleared presentation debug state.");
                       standing.Rebuild();
                   }));
}

}
