/*
 * Connects the event with the level screens: a badge with the points at stake, a banner for the
 * out-of-moves popup, and a check for the warning about a loss. All parts read the event through
 * IBattleLeaderboardGemModel, and the points and the banner depend on its streak coordinator. The
 * banner's provider and the loss check share IsStreakAtStake, so they agree on which levels count.
 */
#include "Game/EventKit/Badges/RankingProgressBadge.h"
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBannerManager.h"
#include "Game/EventKit/Level/MultiplierDesperateBuyPopupsBanner.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Conversion.h"

// What "The last baker" shows before, during and after a level.
namespace Tarrowby {

using namespace Norvex;

// Null if the event has no such component, so callers that use the result must check it.
static MultiplierWinStreakProgressCoordinator *StreakOf(const IBattleLeaderboardGemModel &model) {
    return model.GetComponent<MultiplierWinStreakProgressCoordinator>();
}

// Whether the player is still in the event, and this level counts for it.
static bool IsStreakAtStake(const IBattleLeaderboardGemModel &model) {
    const ServiceRef<ILevelDataPayload> level;
    const ServiceRef<ILevelProgressionManager> progression;
    // Either service may be absent, so each is tested before it is used. Only the newest level
    // counts: with level 41 unlocked, a replay of level 40 puts nothing at stake, and neither does
    // side content.
    return model.GemUserEvent()->State == GemUserEventState::InProgress && model.TimeLeft() > 0 &&
           model.CachedPlayerFacingState() == PlayerFacingStates::PROGRESS && level &&
           level->CurrentLevel() == level->UnlockedLevel() && progression && !progression->IsSideContentActive();
}

// Shows the points that a win would bring.
class BattleLeaderboardGemEventProgressBadge final : public RankingProgressBadge {
public:
    void Refresh() override {
        if (const auto *battle = ModelAs<IBattleLeaderboardGemModel>())
            scoreLabel->SetText(ToText(GetPotentialScoreDelta(*battle)));
    }

    static void Describe(TypeDescription<BattleLeaderboardGemEventProgressBadge> type) {
        type.Base<BaseEventProgressBadge>().Fields<&BattleLeaderboardGemEventProgressBadge::scoreLabel>();
    }

protected:
    bool IsWorthPlaying(IEventModel &model) const override {
        const auto *battle = dynamic_cast<const IBattleLeaderboardGemModel *>(&model);
        // A win that brings no points isn't worth a badge. That includes an event without a
        // coordinator, for which the delta is 0.
        return battle && battle->CachedPlayerFacingState() == PlayerFacingStates::PROGRESS && model.TimeLeft() > 0 &&
               GetPotentialScoreDelta(*battle) > 0;
    }

private:
    static int32_t GetPotentialScoreDelta(const IBattleLeaderboardGemModel &battle) {
        const auto *streak = StreakOf(battle);
        return streak ? streak->PotentialScoreDelta() : 0;
    }

    Ref<Label> scoreLabel;
};

class BattleLeaderboardGemDesperateBuyBanner final
    : public MultiplierDesperateBuyPopupsBanner<IBattleLeaderboardGemModel> {
public:
    static void Describe(TypeDescription<BattleLeaderboardGemDesperateBuyBanner> type) {
        type.Base<MultiplierDesperateBuyPopupsBanner>();
    }

private:
    // The shared banner gets its streak through this method, the only part that differs for this
    // event.
    MultiplierWinStreakProgressCoordinator *Coordinator(IBattleLeaderboardGemModel &model) const override {
        return StreakOf(model);
    }
};

// Provides the out-of-moves popup's banner if the player could lose a long win streak.
class BattleLeaderboardGemBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<BattleLeaderboardGemBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        // The cast gives null for other kinds of managers, which ends the check before the popup's
        // state is asked for.
        const auto *banners = dynamic_cast<const DesperateBuyPopupsBannerManager *>(&manager);
        return banners && manager.Location() == BindableObjectLocation::DB_BANNER &&
               banners->PopupState() == DesperateBuyPopupState::OutOfMoves && CanShowDbBanner();
    }
    bool CanShowDbBanner() const {
        const auto *model = ActiveModel<IBattleLeaderboardGemModel>();
        const auto *streak = model ? StreakOf(*model) : nullptr;
        // Being at stake isn't enough here: the coordinator also decides whether the streak is
        // worth a banner.
        return streak && IsStreakAtStake(*model) && streak->IsValidInDesperateBuyPopupsBanner();
    }
};

class BattleLeaderboardGemLossAversion final : public AbstractLossAversionEventComponent {
public:
    bool IsEligible() const override {
        const auto *model = dynamic_cast<const IBattleLeaderboardGemModel *>(EventModel());
        // Unlike the banner, this doesn't ask the coordinator, so a streak too short for the
        // banner is eligible too.
        return model && IsStreakAtStake(*model);
    }

    static void Describe(TypeDescription<BattleLeaderboardGemLossAversion> type) {
        type.Base<AbstractLossAversionEventComponent>();
    }
};

// These classes are defined in a source file, so code elsewhere can't name them as types and
// depends on the names registered here.
DESCRIBED_TYPE(BattleLeaderboardGemEventProgressBadge, "Tarrowby.BattleLeaderboardGemEventProgressBadge")
DESCRIBED_TYPE(BattleLeaderboardGemDesperateBuyBanner, "Tarrowby.BattleLeaderboardGemDesperateBuyBanner")
DESCRIBED_TYPE(BattleLeaderboardGemBindableAssetsComponent, "Tarrowby.BattleLeaderboardGemBindableAssetsComponent")
DESCRIBED_TYPE(BattleLeaderboardGemLossAversion, "Tarrowby.BattleLeaderboardGemLossAversion")

}
