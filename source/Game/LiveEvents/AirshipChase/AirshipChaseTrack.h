#pragma once

#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/AirshipChase/PVPPlayerManager.h"
#include "Game/Themes/EventThemeData.h"

#include "Engine/Services/BusHandlers.h"

#include <map>

namespace Hostside {
class AnimationClip;
}
namespace Norvex {
class IPvpStandardizedEventLayer;
}

// The track in the popups of both airships' races: who flies where, and who has won. A track finds its rows below it;
// the player has the first one. Designers wire the events of the airships' flights to the rows.
namespace Tarrowby {

class AirshipChasePVPModel;
class AirshipChasePvpState;
class GenericTooltip;
class PlayerIconComponent;

class AirshipChaseLeaderboardItem : public Component {
public:
    struct Competitor {
        IBasicPVPModel::UserData curData;
        IBasicPVPModel::UserData prevData;
    };

    // The first one is the player's.
    int32_t ItemId() const { return itemId; }
    PVPPlayerProgression &Progression() const;
    bool IsAnimating() const { return isAnimating; }

    // Where it stood before, if its way from there is to be seen.
    void Initialize(const Competitor &competitor, bool isWinner, bool mayAnimate);
    // Nobody flies there.
    void Clear();
    void SetVisible(bool visible) const;
    // For the next flight.
    void SetVisualProgressionForAnimation() const;
    void SetVisualProgressionAtCurrentProgress() const;

    // For the events of its flights.
    void OnStartAnimation() { isAnimating = true; }
    void OnEndAnimation();
    void OnStartEventExpireAnimation() { isAnimating = true; }
    void OnEndEventExpireAnimation();

    static void Describe(TypeDescription<AirshipChaseLeaderboardItem> type);

protected:
    virtual bool Animates(bool mayAnimate) const { return mayAnimate; }
    virtual void OnAnimated() {}
    virtual void ShowWinner(bool isWinner) {}
    virtual AnimationClip *ChestClip() const { return winChestFullAnimClip.Get(); }
    void TryShowChest() const;

    int32_t PrevProgress() const { return competitor.prevData.progress; }
    int32_t CurrProgress() const { return competitor.curData.progress; }

    Ref<SceneObject> playerObject;

private:
    void ShowPlayer() const;
    void UpdateAirshipImage();
    void TryLoadThemeData();

    Ref<PlayerIconComponent> playerIcon;
    WeakReferenceImage airshipWeakReferenceImage;
    int32_t itemId = -1;
    // Seen only with somebody on this row.
    std::vector<Ref<Image>> images;
    std::vector<Ref<Label>> texts;
    Ref<AnimationClip> winChestFullAnimClip;
    Ref<RectTransform> winChest;
    Ref<AirshipChasePlayerAirshipSpriteTable> airshipChasePlayerAirshipSpriteTable;
    Ref<AirshipChaseOpponentAirshipPoolThemedData> defaultOpponentAirshipPool;

    Ref<AirshipChaseOpponentAirshipPoolThemedData> airshipChaseOpponentAirshipPoolThemedData;
    Competitor competitor;
    bool isWinnerPlayer = false;
    bool animates = false;
    bool isAnimating = false;
};

// By day the end of the race is played once, and remembered.
class AirshipChasePVPLeaderboardItem final : public AirshipChaseLeaderboardItem {
public:
    // Before it is initialised.
    void SetHasPlayedEndAnimations(bool played) { hasPlayedEndAnimations = played; }
    static void Describe(TypeDescription<AirshipChasePVPLeaderboardItem> type);

protected:
    void ShowWinner(bool isWinner) override;
    AnimationClip *ChestClip() const override;

private:
    Ref<AnimationClip> winChestEndAnimClip;
    // Always hidden.
    Ref<Hostside::Transform> DebugUI;
    bool hasPlayedEndAnimations = false;
};

// By night each gain is shown once.
class AirshipChaseGemPvpLeaderboardItem final : public AirshipChaseLeaderboardItem {
public:
    static void Describe(TypeDescription<AirshipChaseGemPvpLeaderboardItem> type);

protected:
    bool Animates(bool mayAnimate) const override;
    void OnAnimated() override { lastLocalScoresAnimated = {PrevProgress(), CurrProgress()}; }
    void ShowWinner(bool) override { playerObject->SetActive(true); }

private:
    std::pair<int32_t, int32_t> lastLocalScoresAnimated;
};

class AirshipChaseLeaderboardStateBinder : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    using Competitor = AirshipChaseLeaderboardItem::Competitor;

    void Bind() override;
    void Unbind() override;

    void AnimationsComplete() override {}
    void CancelAnimations() override {}
    int32_t animPriority() const override { return 0; }

    // Who has the most; of equals the player, or else always the same one.
    static uint32_t WinnerOf(const std::vector<Competitor> &competitors);

    static void Describe(TypeDescription<AirshipChaseLeaderboardStateBinder> type);

protected:
    void ShowCompetitors(const std::vector<Competitor> &competitors, bool mayAnimate);
    const std::vector<AirshipChaseLeaderboardItem *> &Rows();
    // That of all rows; none without any.
    PVPPlayerManager *Manager();
    // Until all that have begun to fly have arrived.
    Routine WaitForRows();

private:
    void OnOrientationChange();
    Routine HardFixScreenPositions();

    std::vector<AirshipChaseLeaderboardItem *> rows;
    Norvex::BusHandlers orientationHandlers;
};

class AirshipChasePVPLeaderboardStateBinder final : public AirshipChaseLeaderboardStateBinder {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void OnHideComplete() override;
    Routine ProcessAnimations(Action onAnimComplete) override;

    static void Describe(TypeDescription<AirshipChasePVPLeaderboardStateBinder> type);

protected:
    void OnCreated() override;

private:
    void OnLoadWorld() { canPlayProgressAnimations = true; }
    // None once the race has gone.
    AirshipChasePvpState *State() const;
    Norvex::PlayerFacingStates PlayerFacingState() const;

    Ref<Label> descText;
    std::string descKeyAnyWin = "airship_chase_info_any_win";
    std::string descKeyFirstWin = "airship_chase_info_first_win";
    // Shown by itself once for each race.
    Ref<GenericTooltip> genericRewardTooltip;
    float rewardToolTipAutoDisplayDurationInSeconds = 1.7f;

    // By their hashes. The event forgets what was new before the map is back.
    std::map<uint32_t, int32_t> lastShownProgress;
    // Once for each return to the map. It is made after the first.
    bool canPlayProgressAnimations = true;
    Norvex::BusHandlers worldHandlers;
};

class AirshipChaseGemPvpLeaderboardStateBinder final : public AirshipChaseLeaderboardStateBinder {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void OnHideComplete() override;
    Routine ProcessAnimations(Action onAnimComplete) override;

    static void Describe(TypeDescription<AirshipChaseGemPvpLeaderboardStateBinder> type);
};

}
