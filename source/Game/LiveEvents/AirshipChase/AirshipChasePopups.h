#pragma once

#include "Game/EventKit/Contests/PVPLeaderboardPopup.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePopupConfigs.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseTrack.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/Templates/BatchAssetLoaders.h"

#include "Engine/Rewards/RewardSetData.h"

// The popups of the airship races. Names with "GemPvp" belong to the night race, a user event. The day race is a
// competition.
namespace Tarrowby {

class GenericRewardTooltip;
class SimpleTooltip;

// The base class of the airship races' popups. Title and text say which wins count, and a theme adds pictures.
template <typename TBase>
class AirshipChasePopup : public TBase {
public:
    void OnHideComplete() override;

    static void Describe(TypeDescription<AirshipChasePopup> type);

protected:
    // Null once the event has gone.
    const IAirshipChase *Race() const { return dynamic_cast<const IAirshipChase *>(this->Model()); }
    bool IsNight() const { return Race() && Race()->RunType() == AirshipChaseRunType::Night; }
    const AirshipChaseAssets *Assets() const;
    Norvex::IStandardizedEventLayer *Layer() const {
        return Norvex::IStandardizedEventLayer::GetLayerFromModel(this->Model());
    }
    void MarkRaceAsKnown() const;

    void ShowTitle() const;
    void ShowDescription() const;
    // Calls BindTheme once the theme is loaded, unless the popup has closed.
    void RequestTheme();
    virtual void BindTheme(const AirshipChaseThemeData &theme) = 0;
    // The effect is shown until the popup closes.
    void ShowThemedVfx(const Ref<SceneObject> &vfxTemplate);

    Ref<Label> titleText, descriptionText;

private:
    std::string titleAnyWinKey, titleFirstWinKey, descriptionAnyWinKey, descriptionFirstWinKey;
    Ref<Transform> themedVfxParent;

    Ref<SceneObject> themedVfx;
};

template <typename TBase>
class AirshipChaseAnyStartPopup : public AirshipChasePopup<TBase> {
public:
    static void Describe(TypeDescription<AirshipChaseAnyStartPopup> type);

protected:
    void PostComponentSetup() override;
    void BindTheme(const AirshipChaseThemeData &theme) override;

private:
    Ref<Image> backgroundImage;
    ThemedImage themedAirshipImage, themedBackgroundImage;
};

template <typename TBase>
class AirshipChaseAnyInfoPopup : public AirshipChasePopup<TBase> {
public:
    static void Describe(TypeDescription<AirshipChaseAnyInfoPopup> type);

protected:
    void PostComponentSetup() override;
    void BindTheme(const AirshipChaseThemeData &theme) override {
        airshipThemedImage.BindSprite(theme.infoPopupAirshipSprite.Get());
    }

private:
    Ref<Image> firstImage;
    ThemedImage airshipThemedImage;
};

// The chest for the winner, with the button that claims it.
class AirshipChaseChestView final : public Component {
public:
    void Setup(bool isPendingClaim) const;
    static void Describe(TypeDescription<AirshipChaseChestView> type);

private:
    Ref<Image> chestImage;
    Ref<Sprite> claimChestSprite, claimedChestSprite;
    Ref<SceneObject> claimButtonObject, claimedGreenCheckObject;
};

// The popup that shows the race, with the prize for the winner.
template <typename TBase>
class AirshipChaseAnyProgressPopup : public AirshipChasePopup<TBase> {
public:
    void OnHideComplete() override;
    // Called by a tap on the chest.
    void DisplayRewardToolTipButtonClick() const;

    static void Describe(TypeDescription<AirshipChaseAnyProgressPopup> type);

protected:
    void PostComponentSetup() override;
    void BindTheme(const AirshipChaseThemeData &theme) override;

    // The winner's rewards.
    virtual Norvex::RewardModels FinalRewards() const = 0;
    virtual void ShowStateDescription() = 0;
    virtual bool MustClaim() const = 0;
    virtual void OnSecond() { ShowTime(); }
    void FollowSeconds(bool follows);
    void ShowTime() const;
    void ShowChest() const;
    // Shows the prize, and the place unless it is 0.
    void ShowPrize(int32_t place);
    void ShowClaimText() const;
    // `place` is the player's place; empty if it isn't known.
    void ShowLostText(std::string_view place) const;

    Ref<Label> timerText;
    Ref<SceneObject> closeButtonObj;
    Ref<AirshipChaseChestView> airshipChaseChestView;

private:
    void FillRewardTooltip();
    void OnPrizeShown();

    Ref<Image> timerBackgroundImage;
    Color timerNormalBackgroundColor, timerLowTimeBackgroundColor;
    Ref<Image> backgroundTopImage, backgroundInfoSeparatorImage, backgroundSkyImage;
    Ref<RectTransform> genericRewardTooltipTarget;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<Label> rewardTooltipText;
    std::string descriptionClaimKey, descriptionLostKey;
    std::vector<Ref<SceneObject>> nightOnlyObjects;
    ThemedImage themedUpperBackgroundImage, themedChestImage;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;

    std::unique_ptr<GenericBatchAssetLoader> icons;
};

// --- Night race ---

class AirshipChaseGemPvpStartPopup final
    : public AirshipChaseAnyStartPopup<PVPPopup<AirshipChaseGemPvpModel, AirshipChaseGemPvpStartPopupConfig>> {
public:
    // Starts the race and leads to the popup that shows it.
    void OnContinueButtonClick();
    static void Describe(TypeDescription<AirshipChaseGemPvpStartPopup> type);
};

class AirshipChaseGemPvpInfoPopup final
    : public AirshipChaseAnyInfoPopup<PVPPopup<AirshipChaseGemPvpModel, AirshipChaseGemPvpInfoPopupConfig>> {
public:
    static void Describe(TypeDescription<AirshipChaseGemPvpInfoPopup> type);
};

// Only the servers know how the race has ended, so the popup asks them when the time is over.
class AirshipChaseGemPvpProgressPopup final : public AirshipChaseAnyProgressPopup<PVPPopup<AirshipChaseGemPvpModel>> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    void ShowInfoPopup() const;
    void ClaimFinalRewardsButtonClick();

    static void Describe(TypeDescription<AirshipChaseGemPvpProgressPopup> type);

protected:
    void PostComponentSetup() override;
    void OnAndroidBackButton() override;
    Norvex::RewardModels FinalRewards() const override;
    void ShowStateDescription() override;
    bool MustClaim() const override { return NightRace() && NightRace()->IsForceClaimActive(); }
    void OnSecond() override;

private:
    AirshipChaseGemPvpModel *NightRace() const { return dynamic_cast<AirshipChaseGemPvpModel *>(Model()); }
    // 0 if the player isn't in the group.
    int32_t OwnRank() const;
    // The name of the part that the event lacks, for the log. Empty if it lacks none.
    std::string_view MissingPart() const;
    void OnGetUserEventSuccess(IGemModel &fetched);
    void OnGetUserEventFail();
    void OnClaimRewardsSuccess();
    void OnClaimRewardsFail();
    void ShowInternetTooltip();
    void ShowTooltip(std::string_view textKey) const;

    Ref<AirshipChaseGemPvpLeaderboardStateBinder> airshipChaseGemPvpLeaderboardStateBinder;
    Ref<SimpleTooltip> simpleTooltip;
    Ref<Label> simpleTooltipLabel;

    PVPAnimationSequence sequence;
    bool connectionTooltipShown = false;
};

// --- Day race ---

// Opening this popup begins the race.
class AirshipChaseStartPopup final : public AirshipChaseAnyStartPopup<StandardizedPvpPopup> {
public:
    void OnContinueButtonClick();
    void OnHideComplete() override;
    static void Describe(TypeDescription<AirshipChaseStartPopup> type);

protected:
    void PostComponentSetup() override;

private:
    bool clickedOnContinue = false;
};

class AirshipChaseStandaloneInfoPopup final : public AirshipChaseAnyInfoPopup<PVPPopup<BasicPVPModel>> {
public:
    static void Describe(TypeDescription<AirshipChaseStandaloneInfoPopup> type);
};

class AirshipChaseProgressPopup final : public AirshipChaseAnyProgressPopup<PVPLeaderboardPopup> {
public:
    void ClaimFinalRewardsButtonClick();
    static void Describe(TypeDescription<AirshipChaseProgressPopup> type);

protected:
    // Doesn't refresh the ranking as the base class does, so the popup shows the one that was last seen on the map.
    void PreComponentSetup() override {}
    void PostComponentSetup() override;
    Norvex::RewardModels FinalRewards() const override { return DayRace()->GetFinalRewardList(); }
    void ShowStateDescription() override;
    bool MustClaim() const override;
    bool MustShowEnd() const override { return !tellsEnd && AirshipChaseAnyProgressPopup::MustShowEnd(); }

private:
    AirshipChasePVPModel *DayRace() const { return dynamic_cast<AirshipChasePVPModel *>(Model()); }

    // True if the popup was opened after the race's end.
    bool tellsEnd = false;
};

// The texts of the popup that tells how the day race has ended.
class AirshipChaseEndPopupBinder final : public PVPPopupComponent {
public:
    void Bind() override;
    static void Describe(TypeDescription<AirshipChaseEndPopupBinder> type);

private:
    std::string winKey, loseKey;
    Ref<Label> descriptionBox, buttonText;
};

}
