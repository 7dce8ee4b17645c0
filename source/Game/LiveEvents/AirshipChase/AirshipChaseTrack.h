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

// The track in the popups of both airship races, which shows who flies where and who has won. It finds its rows among
// its child objects.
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

    // The rows are sorted by this id, the player's first.
    int32_t ItemId() const { return itemId; }
    PVPPlayerProgression &Progression() const;
    bool IsAnimating() const { return isAnimating; }

    // With mayAnimate the airship may begin at its previous place, from which it flies to the current one.
    void Initialize(const Competitor &competitor, bool isWinner, bool mayAnimate);
    // Empties a row that has no competitor.
    void Clear();
    void SetVisible(bool visible) const;
    // Puts the airship at its previous score, from which it flies to the current one.
    void SetVisualProgressionForAnimation() const;
    void SetVisualProgressionAtCurrentProgress() const;

    // Called by the animation events of the airship's flight.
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
    // Hidden while nobody is on this row.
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

// A row of the day race. Once the end of the race has been animated, the winner's chest is shown without animation.
class AirshipChasePVPLeaderboardItem final : public AirshipChaseLeaderboardItem {
public:
    // Must be called before Initialize.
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

// A row of the night race, where each gain is animated only once.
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

    // Returns the hash of the leading competitor. In a tie the player wins, or without him the lowest hash.
    static uint32_t WinnerOf(const std::vector<Competitor> &competitors);

    static void Describe(TypeDescription<AirshipChaseLeaderboardStateBinder> type);

protected:
    void ShowCompetitors(const std::vector<Competitor> &competitors, bool mayAnimate);
    const std::vector<AirshipChaseLeaderboardItem *> &Rows();
    // The manager of the track, which all rows share; null without rows.
    PVPPlayerManager *Manager();
    // Waits until all airships have arrived.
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
    // The state of the race, or null if there is none.
    AirshipChasePvpState *State() const;
    Norvex::PlayerFacingStates PlayerFacingState() const;

    Ref<Label> descText;
    std::string descKeyAnyWin = "airship_chase_info_any_win";
    std::string descKeyFirstWin = "airship_chase_info_first_win";
    // Opens by itself once in each race.
    Ref<GenericTooltip> genericRewardTooltip;
    float rewardToolTipAutoDisplayDurationInSeconds = 1.7f;

    // The progress that was last shown, by the competitor's hash. The event forgets the old progress before the map is
    // back.
    std::map<uint32_t, int32_t> lastShownProgress;
    // Animations play once for each return to the map. Begins as true, since this object is made after the first
    // return.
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
