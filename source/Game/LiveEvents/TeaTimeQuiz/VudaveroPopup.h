#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"
#include "Game/UI/CanvasViewType.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

class VudaveroCloseOptOutUI;
class VudaveroMainUIController;
class VudaveroSharedController;
class VudaveroTitleUI;

using VudaveroPopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_VUDAVERO_POPUP>;

// The sound that is played next.
enum class VudaveroSoundState : int32_t { None, NormalVudavero, DailyDouble, FinalVudavero };

// The popup of the quiz. Its animator defines the screens and their order: the popup and its parts set triggers, and
// clips and buttons call the popup's functions. Each layout may have its own board of questions.
class VudaveroPopup final : public BaseAutoRotatingEventPopup<VudaveroPopupConfig> {
    using Base = BaseAutoRotatingEventPopup<VudaveroPopupConfig>;

public:
    // What the X button does now.
    enum class XButtonFunction : int32_t {
        HidePopup,
        OptOut,
        Snooze,
        HideRewardBarView,
        HideRewardBarViewAndDisableXButton,
        None,
        OptOutStay,
        Info
    };

    static constexpr std::string_view SHOW_WAITING_FOR_NEW_BOARDS = "show_newboards";
    static constexpr std::string_view SHOW_DAILY_DOUBLE_IMMEDIATE = "show_clue_dailydouble_immediate";
    static constexpr std::string_view HIDE_REWARD_BAR = "hide_rewardbars";
    static constexpr std::string_view SHOW_INFO = "show_info";
    static constexpr std::string_view HIDE_INFO = "hide_info";
    static constexpr std::string_view FTUE_END = "show_info_end";
    static constexpr std::string_view analyticsPrefix = "Vudavero_";

    void OnShowComplete() override;
    void OnHideComplete() override;

    // --- For buttons and clips ---

    void OnXButton();
    void OnInfoButton();
    void OnInfoContinueButton() { SetTopLevelAnimatorTrigger(HIDE_INFO); }
    void EnableTitleXButton() { SetTitleXButtonActive(true); }
    void DisableTitleXButton() { SetTitleXButtonActive(false); }
    void SetSoundState(VudaveroSoundState state) { vudaveroSoundState = state; }
    void PlaySoundState() const;
    void SetTopLevelAnimatorTrigger(std::string_view trigger);

    // --- For the popup's parts ---

    XButtonFunction CurrentXButtonFunction() const { return currXButtonFunction; }
    void SetCurrentXButtonFunction(XButtonFunction function);
    // Sets the function that is reported for the next click on the X button.
    void SetTitleXAnalyticsOnce(XButtonFunction function);
    void SetTitleXButtonActive(bool active);
    void SetTitleInfoButtonActive(bool active);

    void BindChoiceData(int32_t category, int32_t question);
    void BindAnswerData(const VudaveroTaskQuestModel::AnswerResultData &answerData);
    void BindEndScreen();
    static void TrackSubview(std::string id);

    // Whether these steps have been taken since the popup was opened. Each may be asked for several times, but is taken
    // only once.
    bool FinishedPostRewardTierAnim = false;
    bool FinishedPostRewardEarnedAnim = false;

    static void Describe(TypeDescription<VudaveroPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override;

private:
    void OnSecond();
    NameHash ChooseBeginning(VudaveroTaskQuestModel &task);
    std::vector<VudaveroTitleUI *> Titles() const;

    std::vector<Ref<VudaveroMainUIController>> uiControllers;
    Ref<VudaveroSharedController> sharedController;
    Ref<VudaveroCloseOptOutUI> closeOptOutUI;
    Ref<Norvex::SoundDefinition> dailyDouble;
    Ref<Norvex::SoundDefinition> gameboardFill;

    VudaveroSoundState vudaveroSoundState = VudaveroSoundState::None;
    XButtonFunction currXButtonFunction = XButtonFunction::HidePopup;
    bool xButtonEnabled = true;
};

}
