#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Boosters/PreGameBoosterButton.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/BusHandlers.h"

namespace Norvex {
struct StartBlockadeEvent;
struct StopBlockadeEvent;
}

namespace Tarrowby {

struct LateVideoRewardEvent;
class BreakerUpdateIcon;
class DifficultyIcon;
class ModelBindableObjectManager;
class IOfferContainerComponent;
class IPetSelector;
class ScriptablePopupSequencer;

// The popup before a level: shows what is to be done there, and lets the player choose boosters and a pet. The button
// for yes plays the level. At first, a sequence of other popups may open over it. Until that has ended, the buttons
// take no input, and the popup doesn't count as displayed.
//
// In a template, references to parts that other features fill may be empty. So may the transforms: their parts then
// stay where the template has put them.
class PreLevelPopup : public BasePopup<>, public IPopUpDataSource {
public:
    // Offers a booster for a video.
    struct AdButton {
        static void Describe(TypeDescription<AdButton> type);

        Ref<Button> button;
        Ref<Animator> animator;
        Ref<ClipPlayer> checkMark;
        Ref<Image> backgroundImage;
        // The booster's picture.
        Ref<Image> foregroundImage;
        // The background before the video, and after it.
        Ref<Sprite> initialAdBg;
        Ref<Sprite> finalAdBg;
    };

    // How many boosters go into the first row, so that both rows are about equally long. The video's button takes a
    // place in the first row, too.
    static size_t GetFirstRowCapacity(size_t boosters, bool canPlay);

    void OnVideoAdButtonClick();
    // Shows the buttons one after the other; called by the clip of "ShowWithAnimations".
    void ShowPGBButtons() { StartRoutine(ShowPGBButtonsCR()); }

    void Display() override;
    // Called also when a screen that hid the popup has gone.
    void ShowView() override;
    void OnShowComplete() override;
    // Plays the level. Hides the popup at once.
    void Affirmative() override;
    void Close() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view key) const override;

    static void Describe(TypeDescription<PreLevelPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    void AttachOnClickListenerToAllButtons() override;
    void DispatchPopupDisplayedEvent() override {}
    virtual void OnPopupSequenceComplete();

private:
    using Buttons = std::vector<Ref<PreGameBoosterButton>>;

    Buttons PreGameBoosterButtons() const;
    void InitializePreGameBoosters();
    void SetupPregameBoosterButtons(const Buttons &row, size_t capacity, size_t &nextName);
    void AskForBoosters() const;
    void LayOutRows(bool usesTwo);
    Routine ShowPGBButtonsCR();
    void RefreshBoosterButtons();

    // Returns whether the button is shown: if a video can play, or if the booster for a watched video waits for the
    // level.
    bool InitializeAdButton();
    void SetInitialAdButtonState(bool canPlay);
    void SetFinalAdButtonState();
    void SetAdButtonRewardIcon();
    void AfterVideo(bool success);
    void OnLateVideoReward(LateVideoRewardEvent &event);

    void InitializePetSelectionsComponent();
    void SetupMainPanel();
    void ToggleSequenceSafetyButtons(bool interactable);
    void DoPreLevelPopupTimespanAnalytics();

    void OnRequestAirShipFlow() { backToMap = true; }
    void OnStartBlockade(Norvex::StartBlockadeEvent &event);
    void OnStopBlockade(Norvex::StopBlockadeEvent &event);
    void SetTakesInput(bool takes);

    Ref<ScriptablePopupSequencer> popupSequencer;
    // Seen in the rainbow run.
    Ref<SceneObject> rainbowImage;
    // Seen before hard levels.
    Ref<SceneObject> difficultyObj;
    Ref<DifficultyIcon> difficultyIcon;
    Ref<Label> difficultyLevelLabel;
    Ref<BreakerUpdateIcon> breakerUpdateIcon;
    Ref<Image> playButtonFrameImage;
    Ref<Material> playButtonFrameMat;
    Ref<Sprite> standardPlayButtonFrameSprite;
    Ref<Sprite> hardExtremeButtonFrameSprite;
    Ref<Label> mainButtonLabel;

    Buttons preGameBoosterButtonsRow1;
    Buttons preGameBoosterButtonsRow2;
    Ref<SceneObject> row2;
    Ref<Label> boostersHint;
    AdButton adButton;
    // The boosters' pictures: the first dictionary is for adButton, the second for their own buttons.
    Ref<BoosterSpriteDictionary> boosterSpriteDictionary;
    Ref<BoosterSpriteDictionary> pregameBoosterSpriteDictionary;

    Ref<IPetSelector> petSelector;
    Ref<ModelBindableObjectManager> badgeManager;
    Ref<ModelBindableObjectManager> stampCardManager;
    Ref<IOfferContainerComponent> offerContainerComponent;

    Ref<RectTransform> playButtonTransform;
    Ref<RectTransform> petsSelectorTransform;
    Ref<RectTransform> stampCardRecTransform;
    Ref<RectTransform> mainTemplateTransform;
    Ref<RectTransform> popupBacking;
    float petSelectionEnabledPlayButtonXPosition = 0;
    float petSelectionDisabledPlayButtonXPosition = 0;

    bool backToMap = false;
    bool rewardedVideoWatched = false;
    bool buttonClicked = false;
    std::vector<Ref<Button>> blockedButtons;
    Norvex::BusHandlers handlers;
};

}
