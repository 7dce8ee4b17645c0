#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriPopupConfigs.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriSharedAssets.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Rewards/RewardSetData.h"

// The popups of the doughnut race. Their lists of pictures have an entry for each task, and the last entry serves all
// later tasks. A duel is a race against a single rival. It has its own pictures, which stay the same in every season.
namespace Tarrowby {

class DadavUvoriPlayerManager;
class GenericRewardTooltip;

// Invites to the next task. Its button starts the task, and leads to the race.
class DadavUvoriOptInPopup final : public PopupOfModel<DadavUvoriQuestModel, DadavUvoriOptInPopupConfig>,
                                   public IPopUpDataSource {
public:
    void OnOptInButton();
    void OnShowComplete() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view) const override { return "DadavUvoriOptInPopup"; }

    static void Describe(TypeDescription<DadavUvoriOptInPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Image> donutMugImage, backingImage;
    std::vector<Ref<Sprite>> donutSprites, backingSprites;
    Ref<Label> titleText, bodyText;
    ThemedImage donutMugThemedImage, backingThemedImage;
    Ref<Sprite> donutDuelDonutSprite, donutDuelBackingSprite;

    bool displayMainPopup = false;
};

// Shows the race: how far everybody has got, and what there is to win. The prize of a won task is claimed here. A lost
// task ends when the popup closes, and is offered again.
class DadavUvoriPopup final : public PopupOfModel<DadavUvoriQuestModel, DadavUvoriPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    void Claim();
    // Opens the opt-in popup for the next task once this popup has closed. If `close` is true, this popup closes now.
    void ShowOptInPopup(bool close);
    void ShowInfoPopup();

    static void Describe(TypeDescription<DadavUvoriPopup> type);

protected:
    void Initialize() override;

private:
    void SetupBackgrounds(const DadavUvoriQuestModel &race) const;
    std::string DescriptionOf(const DadavUvoriQuestModel &race) const;
    void SetupDescription(const DadavUvoriQuestModel &race) const;
    void SetupTooltips(const DadavUvoriQuestModel &race) const;
    void SetupButtons(const DadavUvoriQuestModel &race) const;
    void BindThemeData(DadavUvoriThemeData *themeData);

    Ref<DadavUvoriPlayerManager> playerManager;
    Ref<Label> titleText;
    Ref<Image> currentGiftImage, topBackingImage, backingImage;
    Ref<Sprite> topBackingSprite;
    std::vector<Ref<Sprite>> backingSprites;
    Ref<GenericRewardTooltip> giftTooltip, rankTooltip;
    Ref<RectTransform> giftTooltipTarget, rankTooltipRepaintTarget;
    Ref<Image> descriptionBacking;
    Ref<Label> descriptionText;
    std::vector<Color> backgroundColors, descriptionTextHighlightColors;
    std::vector<Ref<Material>> fontMaterials;
    Ref<SceneObject> xButton, infoButton, vsIcon;
    Ref<DadavUvoriSharedAssets> sharedAssets;
    ThemedImage topBackingThemedImage;
    std::shared_ptr<Norvex::RewardSetData> templateRewardSetData;
    Ref<Sprite> donutDuelBackingSprite, donutDuelTopBackingSprite;
    Color donutDuelDescriptionBackingColor, donutDuelDescriptionTextHighlightColor;
    Ref<Material> donutDuelDescriptionTextMaterial;

    // How the task's prize is shown. Stored, since the event has already gone on to the next task by then.
    Norvex::RewardSetData claimPresentation;
    std::shared_ptr<Norvex::IRewardSource> claimed;
};

// Shows all tasks of the race, and their rewards.
class DadavUvoriInfoPopup final : public PopupOfModel<DadavUvoriQuestModel, DadavUvoriInfoPopupConfig>,
                                  public IPopUpDataSource {
public:
    void ShowTooltip(int32_t index) const;

    std::string GetPopupCd(std::string_view) const override { return "DadavUvoriInfoPopup"; }

    static void Describe(TypeDescription<DadavUvoriInfoPopup> type);

protected:
    void Initialize() override;

private:
    void SetupTooltips(const DadavUvoriQuestModel &race) const;
    void SetupProgress(const DadavUvoriQuestModel &race) const;
    void BindThemeData(DadavUvoriThemeData *themeData);

    Ref<Label> titleText;
    std::vector<Ref<GenericRewardTooltip>> rewardTooltips;
    std::vector<Ref<RectTransform>> tooltipTargets;
    Ref<Image> donutImage, barFill;
    std::vector<Ref<SceneObject>> donutCheckMarks;
    std::vector<Ref<Image>> giftBoxClosedImages, giftBoxOpenImages;
    std::vector<Ref<Label>> donutNames;
    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    std::vector<ThemedImage> donutThemedImages;
    ThemedImage progressBarDonutThemedImage;
};

// Tells that the race is over.
class DadavUvoriEndPopup final : public PopupOfModel<DadavUvoriQuestModel, DadavUvoriEndPopupConfig>,
                                 public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return "DadavUvoriEndPopup"; }

    static void Describe(TypeDescription<DadavUvoriEndPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Image> donutMugImage, backingImage;
    Ref<Sprite> defaultDonutSprite, defaultBackingSprite;
    Ref<Label> bodyText;
    ThemedImage donutMugThemedImage;
    Ref<Sprite> donutDuelDonutSprite, donutDuelBackingSprite;
};

}
