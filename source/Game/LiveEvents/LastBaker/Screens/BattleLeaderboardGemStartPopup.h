#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPopupConfigs.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class BattleLeaderboardGemGrandPrizePanel;
class BattleLeaderboardGemTitleBar;
class GenericRewardTooltip;

// One step of the event, which players know as a day. The tooltip of the last day shows the winner's rewards.
class BattleLeaderboardGemStepView final : public Component {
public:
    // `stepNumber` counts from 0. Players see the step as a day, counted from 1.
    void Initialize(int32_t stepNumber, bool isCurrent, bool isCompleted, bool enableButton,
                    bool newIsCurrentlyLastStep, const IBattleLeaderboardGemModel &model);
    void ShowGenericRewardTooltip() const;

    static void Describe(TypeDescription<BattleLeaderboardGemStepView> type);

private:
    void SetupToolTip(const IBattleLeaderboardGemModel &model);

    Ref<Label> nameLabel, numberLabel;
    Ref<SceneObject> highlightObj, checkMarkObj;
    Ref<Image> backingImage;
    Ref<Sprite> defaultDayBacking, lastDayBacking;
    Ref<Button> button;
    Ref<RectTransform> rectTransform;
    Ref<GenericRewardTooltip> genericRewardTooltip;

    bool isCurrentlyLastStep = false;
    bool tooltipDataSet = false;
};

// Invites the player to "The last baker", and again to its last step.
class BattleLeaderboardGemStartPopup final : public BaseEventPopup<BattleLeaderboardGemStartPopupConfig>,
                                             public IPopUpDataSource {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    void OnContinueButtonClicked();

    std::string GetPopupCd(std::string_view) const override { return "BattleLeaderboardGem StartPopup"; }

    static void Describe(TypeDescription<BattleLeaderboardGemStartPopup> type);

protected:
    bool Setup() override;

private:
    void ShowSteps(const IBattleLeaderboardGemModel &model) const;
    static std::string_view DescriptionKey(const IBattleLeaderboardGemModel &model);
    // The last one of the step views that are in use.
    BattleLeaderboardGemStepView *GetLastStepView() const;

    Ref<BattleLeaderboardGemTitleBar> titleBar;
    std::vector<Ref<BattleLeaderboardGemStepView>> stepViews;
    Ref<BattleLeaderboardGemGrandPrizePanel> grandPrizePanel;
    // May be missing.
    Ref<SceneObject> daysPanelObj;
    Ref<Label> descriptionText;
    Ref<SceneObject> lockObj;
};

}
