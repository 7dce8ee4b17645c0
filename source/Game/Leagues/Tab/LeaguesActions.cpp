/*
 * Runs requests to the leagues service as actions with a status text. Each Run starts its request,
 * after checking any input it needs, and passes it to Watch, which attaches the handlers for the
 * answer and the failure. A Run that has nothing to send returns null. The tier, season or league
 * group that comes back is kept in the action. UpdateScoreLeaguesAction also takes its score from
 * an input field and shows parts of the answer in labels.
 */
#include "Game/Leagues/Tab/LeaguesActions.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace Tarrowby {

using Kelvane::CommonSdk::FuturePtr;
using Kelvane::LeaguesSdk::SeasonTeam;

template <typename T, typename F>
ServiceAction::Request LeaguesAction::Watch(const FuturePtr<T> &request, std::string_view success,
                                            std::string_view failure, F keep) {
    // The answer can come after this call has returned, when the views may have lost their texts,
    // so both handlers hold copies.
    const auto onAnswer = [this, status = std::string(success), keep](const T &answer) {
        SetStatus(status);
        keep(answer);
    };
    const auto onFailure = [this, prefix = std::string(failure)](const std::exception_ptr &error) {
        OnRequestFailed();
        // Set after OnRequestFailed, so that this message is the one that is logged. It is the
        // prefix, such as "GetCurrentTier Failed! Exception: ", followed by the error's text.
        SetStatus(prefix + MessageOf(error));
        Console::Log(Status());
    };
    return request->Then(Delegate<void(const T &)>(this, onAnswer))->Catch({this, onFailure});
}

ServiceAction::Request GetCurrentTierLeaguesAction::Run() {
    return Watch(LeaguesServiceWrapper()->GetCurrentTier(), "GetCurrentTier success!",
                 "GetCurrentTier Failed! Exception: ", [this](const auto &answer) { tierAttributes = answer; });
}

ServiceAction::Request GetPrevSeasonLeaguesAction::Run() {
    const Kelvane::LeaguesSdk::SeasonAttributes *season = LeaguesServiceWrapper()->PreviousSeason();
    // A previous season without an id can't be asked for; the action then fails with an error and
    // sends nothing.
    if (!season || season->SeasonId.empty()) {
        const InvalidOperationError error("invalid previous season id:[]");
        ExecuteFailCompleteActions(std::make_exception_ptr(error));
        return nullptr;
    }
    return Watch(LeaguesServiceWrapper()->GetSeason(season->SeasonId), "GetPrevSeason Success!",
                 "UpdateScore Failed! Exception: ", [this](const auto &answer) { seasonAttributes = answer; });
}

ServiceAction::Request GetSeasonLeaguesAction::Run() {
    const Kelvane::LeaguesSdk::SeasonAttributes *season = LeaguesServiceWrapper()->CurrentSeason();
    // Having no current season counts as done, not as a failure, in contrast to
    // GetPrevSeasonLeaguesAction.
    if (!season) {
        HandleActionComplete();
        return nullptr;
    }
    return Watch(LeaguesServiceWrapper()->GetSeason(season->SeasonId), "GetSeason Success!",
                 "UpdateScore Failed! Exception: ", [this](const auto &answer) { seasonAttributes = answer; });
}

ServiceAction::Request SetUserDataLeaguesAction::Run() {
    if (!dataBlob || dataBlob.IsEmpty())
        return nullptr;
    return Watch(LeaguesServiceWrapper()->SetUserData(dataBlob), "SetUserData success!",
                 "SetUserData Failed! Exception: ", [](bool) {});
}

// Sends the score. A score of 0 is sent only while leagueGroup is unset, to learn the group from the answer.
ServiceAction::Request UpdateScoreLeaguesAction::Run() {
    // Read first, as the check below needs the field's present text. Without a field, score keeps
    // its value.
    ReadInput();
    // A 0 passes while leagueGroup is unset; after an answer another 0 is refused, as is -5 at any
    // time.
    if (score < 0 || (score == 0 && leagueGroup)) {
        SetStatus("Invalid input score: " + ToText(score));
        Console::Log(Status());
        return nullptr;
    }
    return Watch(LeaguesServiceWrapper()->UpdateScore(score, true), "UpdateScore Success!",
                 "UpdateScore Failed! Exception: ", [this](const auto &group) { OnAnswer(group); });
}

void UpdateScoreLeaguesAction::ReadInput() {
    if (!inputField)
        return;
    try {
        score = Parse<int32_t>(inputField->Text());
    } catch (const Error &error) {
        Console::Log(error.what());
        // Text that can't be parsed counts as 0, which Run then sends or refuses like a typed 0.
        ClearScore();
    }
}

// Clears the field too, or the next ReadInput would bring the old score back.
void UpdateScoreLeaguesAction::ClearScore() {
    score = 0;
    if (inputField)
        inputField->SetText("0");
}

void UpdateScoreLeaguesAction::OnAnswer(const Kelvane::LeaguesSdk::LeagueGroup &group) {
    leagueGroup = group;
    // Keeps the next run from sending the same score again.
    ClearScore();
    const std::string ownTeam = LeaguesServiceWrapper()->TeamId();
    if (teamId)
        teamId->SetText(ownTeam);
    if (tier)
        tier->SetText(ToText(group.Tier));
    if (seasonId)
        seasonId->SetText(group.SeasonId);
    // The group's id is in the own team's entry; if the answer has no such entry, the label stays
    // as it was.
    const auto own = std::ranges::find(group.Teams, ownTeam, &SeasonTeam::TeamId);
    if (groupId && own != group.Teams.end())
        groupId->SetText(own->GroupId);
}

void LeaguesAction::Describe(TypeDescription<LeaguesAction> type) { type.Base<ServiceActionUIWidget>(); }
void GetCurrentTierLeaguesAction::Describe(TypeDescription<GetCurrentTierLeaguesAction> type) {
    type.Base<LeaguesAction>();
}
void GetPrevSeasonLeaguesAction::Describe(TypeDescription<GetPrevSeasonLeaguesAction> type) {
    type.Base<LeaguesAction>();
}
void GetSeasonLeaguesAction::Describe(TypeDescription<GetSeasonLeaguesAction> type) { type.Base<LeaguesAction>(); }
void SetUserDataLeaguesAction::Describe(TypeDescription<SetUserDataLeaguesAction> type) { type.Base<LeaguesAction>(); }
void UpdateScoreLeaguesAction::Describe(TypeDescription<UpdateScoreLeaguesAction> type) {
    using Self = UpdateScoreLeaguesAction;
    // All five may be unset, as each use is checked first.
    type.Base<LeaguesAction>().Fields<&Self::inputField, &Self::teamId, &Self::tier, &Self::seasonId, &Self::groupId>();
}
DESCRIBED_TYPE(LeaguesAction, "Tarrowby.LeaguesAction")
DESCRIBED_TYPE(GetCurrentTierLeaguesAction, "Tarrowby.GetCurrentTierLeaguesAction")
DESCRIBED_TYPE(GetPrevSeasonLeaguesAction, "Tarrowby.GetPrevSeasonLeaguesAction")
DESCRIBED_TYPE(GetSeasonLeaguesAction, "Tarrowby.GetSeasonLeaguesAction")
DESCRIBED_TYPE(SetUserDataLeaguesAction, "Tarrowby.SetUserDataLeaguesAction")
DESCRIBED_TYPE(UpdateScoreLeaguesAction, "Tarrowby.UpdateScoreLeaguesAction")

}
