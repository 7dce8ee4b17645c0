#pragma once

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroPopup.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// What the quiz shows besides its questions: the bar with title, time and cross, the guide, and screens such as that of
// a new day.
namespace Tarrowby {

class VudaveroTitleUI final : public Component {
public:
    using XButtonFunction = VudaveroPopup::XButtonFunction;

    // Shows the title of this board. Each board of a day has its own.
    void Bind(int32_t boardIndex) const;
    void UpdateTimer(const VudaveroTaskQuestModel &model) const;
    void SetXButtonActive(bool active) const;
    void SetInfoButtonActive(bool active) const;

    void SetXButtonFunctionForAnalytics(XButtonFunction function);
    void SetXButtonFunctionForAnalyticsOnlyOnce(XButtonFunction function) { xButtonFunctionOnlyOnce = function; }
    XButtonFunction GetXButtonFunction() const { return xButtonFunction; }
    // The function under which analytics report the next click. None stands for the usual one.
    XButtonFunction GetXButtonFunctionOnlyOnce() const { return xButtonFunctionOnlyOnce; }

    static void Describe(TypeDescription<VudaveroTitleUI> type);

private:
    std::vector<Ref<SceneObject>> titleVersions;
    Ref<Label> timerText;
    Ref<Image> timerBacking;
    Ref<Sprite> timerBackingNormal;
    Ref<Sprite> timerBackingWarning;
    Ref<SceneObject> xButton;
    Ref<SceneObject> infoButton;
    XButtonFunction xButtonFunction = XButtonFunction::HidePopup;
    XButtonFunction xButtonFunctionOnlyOnce = XButtonFunction::None;
};

// Belongs on the same object as the X button. Makes the analytics of the button's clicks tell what the button does.
class VudaveroTitleXIDOverrider final : public Component, public Norvex::IButtonIdOverrider {
public:
    std::optional<std::string> IdOverride() const override;

    static void Describe(TypeDescription<VudaveroTitleXIDOverrider> type);

private:
    VudaveroPopup::XButtonFunction ButtonFunction() const;

    Ref<VudaveroTitleUI> titleUI;
    // The number of times that titleUI's xButtonFunctionOnlyOnce has been read. The second read sets it back to None.
    mutable int32_t resetCounter = 0;
};

// Asks whether the player really wants to leave without choosing a question.
class VudaveroCloseOptOutUI final : public Component {
public:
    static constexpr std::string_view OPT_SHOW = "show_opt_out";
    static constexpr std::string_view OPT_HIDE = "hide_opt_out";
    static constexpr std::string_view HIDE_TRIGGER = "Hide";

    void Bind(VudaveroPopup &popup, VudaveroTaskQuestModel &task);
    void ExitNoAnswer();
    void OptOutLeave();
    void OptOutStay();

    static void Describe(TypeDescription<VudaveroCloseOptOutUI> type);

private:
    Ref<VudaveroPopup> parentPopup;
    Ref<VudaveroTaskQuestModel> model;
};

class VudaveroSharedController final : public Component {
public:
    static constexpr std::string_view SHOW_TRIGGER = "Show";
    static constexpr std::string_view HIDE_TRIGGER = "Hide";
    static constexpr std::string_view FTUE_SHOW = "show_ftue";
    static constexpr std::string_view FTUE_INFO_SHOW = "show_info_ftue";
    static constexpr std::string_view HIDE_INFO = "hide_info";
    static constexpr std::string_view FTUE_INTRO = "vudavero_intro";
    static constexpr std::string_view FTUE4_KEY = "vudavero_info4";
    static constexpr std::string_view BOARD_CLEAR_KEY = "vudavero_BoardCLow";
    static constexpr std::string_view SHOW_NEW_DAY_KEY = "show_newday";
    static constexpr std::string_view HIDE_NEW_DAY_KEY = "hide_newday";
    static constexpr std::string_view FTUE_EXPIRE_KEY = "show_timerunningout";
    static constexpr std::string_view FTUE_END_KEY = "vudavero_End";
    static constexpr std::string_view HIDE_DAILY_DOUBLE_FTUE = "hide_dailydouble_info";

    void Bind(VudaveroPopup &popup, VudaveroTaskQuestModel &task);
    // Returns the trigger that opens the popup when a board can be played. The popup then shows the guide, the screen
    // of a new day, or the board.
    NameHash GetShowTriggerHash();
    void BindEndScreenText() const;
    void OnSecond() const;
    VudaveroTitleUI *SharedTitle() const { return sharedTitle.Get(); }

    // --- For buttons ---

    // Postpones the guide, and closes the popup. If the guide can't be postponed any more, goes on with it instead.
    void ExitFTUE();
    void ContinueFTUE();
    void CloseNewDay();
    void OnInfoContinueButton();
    void CloseDailyDoubleFTUE() { parentPopup->SetTopLevelAnimatorTrigger(HIDE_DAILY_DOUBLE_FTUE); }
    void ClosePopup() { parentPopup->Close(); }
    void GoToTermsAndConditions() const { taskModel->GoToTermsAndConditions(); }
    void OnTitleXButton() { parentPopup->OnXButton(); }
    void OnTitleInfoButton() { parentPopup->OnInfoButton(); }

    static void Describe(TypeDescription<VudaveroSharedController> type);

private:
    template <typename... Arguments>
    void ShowText(const Ref<Label> &label, std::string_view key, const Arguments &...arguments) const {
        if (label)
            label->SetText(translationService->Translate(key, arguments...));
    }

    Norvex::ServiceRef<Norvex::ITranslationService> translationService;
    Ref<VudaveroTitleUI> sharedTitle;
    // Each may be missing.
    Ref<Label> ftueIntro;
    Ref<Label> ftue4;
    Ref<Label> boardClearText;
    Ref<Label> newBoardsInText;
    Ref<Label> newDayOfText;
    Ref<Label> timeRunningOutText;
    Ref<Label> ftueEndText;
    std::string newDayOfKey = "vudavero_newDay_of";
    std::string timeRunningOutKey = "vudavero_LowTime";

    Ref<VudaveroTaskQuestModel> taskModel;
    Ref<VudaveroPopup> parentPopup;
};

}
