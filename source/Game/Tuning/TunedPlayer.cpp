/*
 * Tests the conditions of tuning entries against the player's spending, level and portal. The user
 * and the progression are looked up once, in the constructor, and each check then reads their
 * present state. For portals, the player's situation is first reduced to a single key, which is
 * compared with the key of the entry.
 */
#include "Game/Tuning/TunedPlayer.h"

#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

#include "Engine/LiveEvents/IQuestModelManager.h"

namespace Tarrowby {

using namespace Norvex;

TunedPlayer::TunedPlayer() : user(*ServiceRef<User>()), progression(*user.GetComponent<ILevelProgressionManager>()) {}

bool TunedPlayer::IsInRainbowRun() const { return progression.Type() == WorldType::RAINBOW_RUN; }

bool TunedPlayer::IsPayerOf(const TuningEntry &entry, std::optional<int32_t> lapsedPayerDays) const {
    const PurchaseStats purchases = user.GetComponent<Stats>()->Purchase();
    // Drops the cents, so that spending 10.99 still fits a maxLTV of 10. A maxLTV of 0 sets no
    // upper limit.
    const double ltv = std::trunc(purchases.LifetimeDollarsSpent());
    if (ltv < entry.minLTV || (entry.maxLTV != 0 && ltv > entry.maxLTV))
        return false;
    if (entry.payerTypes.empty())
        return true;
    const PayerType type =
        lapsedPayerDays ? purchases.GetPayerTypeWithLapsedDays(*lapsedPayerDays) : purchases.PayerType();
    // payerTypes is one string, in which the name of the type may stand anywhere.
    return entry.payerTypes.find(EnumType::Of<PayerType>().NameOf(int32_t(type))) != std::string::npos;
}

bool TunedPlayer::IsInRangeOf(const LevelRangeTuningEntry &entry, int32_t levelId) const {
    if (IsInRainbowRun())
        return entry.rainbowRunEnabled;
    // Both ends belong to the range. A negative maxLevel sets no upper end here;
    // IsTooCloseToTheEnd deals with it.
    return levelId >= entry.minLevel && (levelId <= entry.maxLevel || entry.maxLevel < 0);
}

bool TunedPlayer::IsTooCloseToTheEnd(const LevelRangeTuningEntry &entry, int32_t levelId) const {
    // With a maxLevel of -20, level 100 is left out if level 120 lies in an episode beyond the
    // user's MaxEpisode.
    return entry.maxLevel < 0 && progression.GetEpisodeFromLevel(levelId - entry.maxLevel) > user.MaxEpisode();
}

bool TunedPlayer::IsAtPortal(std::string_view openPortalKey) const {
    return openPortalKey.empty() || openPortalKey == CurrentPortalKey();
}

const INewMechanicsRevealQuestModel *TunedPlayer::OpenPortal() {
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    const auto *portal = quests ? quests->GetFirstActiveQuest<INewMechanicsRevealQuestModel>() : nullptr;
    return portal && portal->IsPortalOpen() ? portal : nullptr;
}

std::string TunedPlayer::CurrentPortalKey() const {
    // Checked first, so this key wins even while the event's portal is open.
    if (SuperRainbowCakeHelper::IsSRCActiveInCurrentLevel())
        return std::string(TuningEntry::PORTAL_SRC);
    const INewMechanicsRevealQuestModel *portal = OpenPortal();
    const bool isOpenHere =
        portal && portal->IsActive() && (portal->AllowInSideContent() || !progression.IsSideContentActive());
    return isOpenHere ? portal->OpenPortalBehaviorKey() : std::string(TuningEntry::PORTAL_CLOSED);
}

}
