/*
 * Keeps the player's streak of wins while the cake's portal is open, and a short history of ended
 * streaks. The helper asks the quest models afresh at each call, and CurrentWinStreak compares
 * their answer with the stored streak to begin or end it. Portal events and level loads trigger
 * this comparison. Loading also decides whether a win will count, and the pre-win event adds it.
 */
#include "Game/Player/Worlds/SuperRainbowCake.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;

// Whether `ofOpenPortal` is true for an open portal to the cake, or `ofOwnEvent` for one of the cake's own events.
template <typename OfPortal>
static bool AnyCakePortal(OfPortal ofOpenPortal, bool (ISuperRainbowCakeQuestModel::*ofOwnEvent)() const) {
    // Without a quest manager the answer is false. A quest that reveals mechanics must have the
    // right key and an open portal besides passing `ofOpenPortal`, while the cake's own events are
    // asked just one question.
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    const auto leadsThere = [&](const INewMechanicsRevealQuestModel *portal) {
        return portal->OpenPortalBehaviorKey() == SuperRainbowCakeHelper::PORTAL_KEY && portal->IsPortalOpen() &&
               ofOpenPortal(*portal);
    };
    return quests && (std::ranges::any_of(quests->GetByType<INewMechanicsRevealQuestModel>(), leadsThere) ||
                      std::ranges::any_of(quests->GetByType<ISuperRainbowCakeQuestModel>(), ofOwnEvent));
}

bool SuperRainbowCakeHelper::IsSRCActive() {
    return AnyCakePortal([](const auto &portal) { return portal.IsActive(); },
                         &ISuperRainbowCakeQuestModel::IsPortalActiveWorldAgnostic);
}

bool SuperRainbowCakeHelper::IsSRCActiveInCurrentLevel() {
    const auto isHere = [](const auto &portal) {
        // In a side world the portal counts only if its event allows side content. The cake's own
        // events decide this themselves in IsPortalActive.
        return portal.IsActive() &&
               (portal.AllowInSideContent() || !ServiceRef<ILevelProgressionManager>()->IsSideContentActive());
    };
    return AnyCakePortal(isHere, &ISuperRainbowCakeQuestModel::IsPortalActive);
}

bool SuperRainbowCakeHelper::WillLoseSRCOnLoss() {
    return AnyCakePortal([](const auto &portal) { return portal.WillLoseProgressOnLoss(); },
                         &ISuperRainbowCakeQuestModel::WillLoseProgressOnLoss);
}

SuperRainbowCake::SuperRainbowCake() : StateComponent("superRainbowCake") {
    const auto events = Services::Event();
    events->AddEventHandler<SRCPortalOpenedEvent>(this, &SuperRainbowCake::RefreshCurrentWinStreak);
    events->AddEventHandler<SRCPortalClosedEvent>(this, &SuperRainbowCake::RefreshCurrentWinStreak);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &SuperRainbowCake::OnLevelLoad);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &SuperRainbowCake::OnLevelWin);
}

// When the portal opens, -1 becomes 0. When it closes after 3 wins, 3 moves to the history and -1
// is stored, so a second call finds nothing to move. A streak of 0 is kept too and lowers the
// average.
int32_t SuperRainbowCake::CurrentWinStreak() {
    int32_t streak = ReadStored<int32_t>(dict, "currentWinStreak", -1, IfMissing::WriteBack);
    if (IsSRCPortalOpen()) {
        streak = std::max(streak, 0);
    } else if (streak >= 0) {
        std::vector<int32_t> streaks = PreviousWinStreaks();
        streaks.insert(streaks.begin(), std::exchange(streak, -1));
        // The minimum stops a short list from being filled up with zeros. An eleventh streak
        // pushes out the oldest, which is at the end.
        streaks.resize(std::min(streaks.size(), KEPT_STREAKS));
        SetPreviousWinStreaks(streaks);
    }
    SetCurrentWinStreak(streak);
    return streak;
}

std::vector<int32_t> SuperRainbowCake::PreviousWinStreaks() const {
    std::vector<int32_t> streaks;
    // An entry that can't be read as a number counts as 0 and keeps its place in the order.
    for (const Value &streak : GetList("previousWinStreaks", true))
        streaks.push_back(TryConvert<int32_t>(streak).value_or(0));
    return streaks;
}

void SuperRainbowCake::SetPreviousWinStreaks(const std::vector<int32_t> &streaks) const {
    const List stored;
    for (const int32_t streak : streaks)
        stored.Add(streak);
    // Must be stored before the calls below, as the analytics value is computed from the stored
    // list.
    Set("previousWinStreaks", stored);
    StateSegmentationManager::Push(&StateSegmentationManager::AverageSRCWinStreak);
    UpdateAnalyticParam();
}

float SuperRainbowCake::AverageWinStreak() const {
    const std::vector<int32_t> streaks = PreviousWinStreaks();
    const int32_t limit = Services::Config()->Get<WendalSmallFeatureConfig>()->avgSRCWinStreakHistoryLimit;
    // The newest streaks come first, so the limit leaves out the oldest. With a limit of 3, the
    // streaks 5, 2, 3, 9 give 10 / 3, rounded to 3.33. An empty history or a limit of 0 gives 0
    // without a division.
    const int32_t count = std::min(limit, static_cast<int32_t>(streaks.size()));
    float sum = 0;
    for (int32_t i = 0; i < count; i++)
        sum += static_cast<float>(streaks[i]);
    return count > 0 ? PurchaseMathUtil::RoundToFloatCustom(sum / static_cast<float>(count), 2) : 0;
}

void SuperRainbowCake::OnLevelLoad() {
    RefreshCurrentWinStreak();
    // Decided once at loading, so a portal that opens during the level doesn't make its win count.
    canIncreaseWinStreakOnWin = WillLoseSRCOnLoss();
}

void SuperRainbowCake::OnLevelWin() {
    // CurrentWinStreak comes first, so a portal that closed during the level has already ended the
    // streak. Its -1 must not be raised, or it would become a streak of 0.
    if (const int32_t streak = CurrentWinStreak(); canIncreaseWinStreakOnWin && streak >= 0)
        SetCurrentWinStreak(streak + 1);
}

void SuperRainbowCake::UpdateAnalyticParam() const {
    Services::Client()->Analytics().PushGlobalParameter("avgSRCWinStreak", AverageWinStreak());
}

}
