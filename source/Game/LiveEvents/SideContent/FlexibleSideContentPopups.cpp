/*
 * Runs the popups around side content: invitation, explanation, end and the one before a stage. A
 * start popup reads its screen type to choose texts, icon and cross, and its button acts on the
 * same type. From the invitation the way leads through the info popup, whose closing enters the
 * stages or, if the event has ended by then, opens the out-of-time screen. The themed popups
 * record their own pictures at creation, request the theme when shown and change the pictures in
 * the callback, where the model is looked up again.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentPopups.h"

#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;
using Texts = FlexibleSideContentConstants;

static constexpr std::string_view sideContentSource = "flexible_side_content";

// --- Configurations ---

void FlexibleSideContentStartPopupConfig::Open(const std::string &eventId, ScreenType screen) {
    // Indexed by the value of the screen type, so the order must follow the enum: WinEnd is 2 and
    // gives "fsc_popup_win_end". A new screen type needs a name here too, or the lookup reads past
    // the end.
    static constexpr std::string_view names[] = {"fsc_popup_start", "fsc_popup_lose_end", "fsc_popup_win_end",
                                                 "fsc_popup_out_of_time"};
    const auto config = std::make_shared<FlexibleSideContentStartPopupConfig>();
    config->ID = eventId;
    config->screenType = screen;
    config->AnalyticsName = names[size_t(screen)];
    config->AnalyticsSource = sideContentSource;
    Services::Popup()->DisplayImmediate(config);
}

// Only builds the configuration. The caller adds the close actions and puts it in line, as
// TransitionToStart does.
std::shared_ptr<FlexibleSideContentInfoPopupConfig>
FlexibleSideContentInfoPopupConfig::New(const std::string &eventId) {
    const auto config = std::make_shared<FlexibleSideContentInfoPopupConfig>();
    config->ID = eventId;
    config->AnalyticsName = "fsc_popup_info";
    config->AnalyticsSource = sideContentSource;
    return config;
}

// --- Start and end ---

void FlexibleSideContentStartPopup::OnCreated() {
    BasePopup::OnCreated();
    // The pictures and the title are recorded before a theme can touch them, so that OnThemeLoaded
    // has something to go back to.
    backing.Remember(backingImage);
    titleBar.Remember(titleBarImage);
    stageIcon.Remember(mainIconImage);
    originalTitle = titleText ? titleText->Text() : "";
}

void FlexibleSideContentStartPopup::Initialize() {
    SetupScreen();
    if (mainIcon)
        mainIcon->BindModel(SideContent());
    if (titleBarPart)
        titleBarPart->BindModel(SideContent());
}

// Also runs while the popup is open, when OnContinueButton turns an invitation into the
// out-of-time screen. Each case therefore sets everything that differs between the screens,
// through Set.
void FlexibleSideContentStartPopup::SetupScreen() {
    switch (Config().screenType) {
    case ScreenType::Start:
        return Set(false, Texts::START_SCREEN_DESC_KEY, true, START_TEXT_KEY);
    case ScreenType::LoseEnd:
        return Set(false, Texts::END_SCREEN_DESC_LOSE_KEY, false, CONTINUE_TEXT_KEY);
    case ScreenType::WinEnd:
        return Set(false, Texts::END_SCREEN_DESC_WIN_KEY, true, CONTINUE_TEXT_KEY);
    case ScreenType::OutOfTime:
        // At the stages the cross is hidden, in line with OnAndroidBackButton, so that the player
        // takes the button, which also leads out of the event's world. Elsewhere he may simply
        // close the popup.
        return Set(!IsAtStages(), Texts::END_SCREEN_DESC_TIMEOUT_KEY, false, CONTINUE_TEXT_KEY);
    }
}

// The cross may be missing, but both labels must be assigned, as they are used without a check.
void FlexibleSideContentStartPopup::Set(bool crossOn, std::string_view descriptionKey, bool activeIcon,
                                        std::string_view buttonTextKey) {
    if (crossMark)
        crossMark->SetActive(crossOn);
    descriptionText->SetText(Services::Translation()->Translate(descriptionKey));
    buttonText->SetText(Services::Translation()->Translate(buttonTextKey));
    ApplyTheme(activeIcon);
}

void FlexibleSideContentStartPopup::ApplyTheme(bool useActiveIcon) {
    // Stored before the request, because OnThemeLoaded reads it when the theme arrives. For Start
    // and WinEnd it is true and picks stageMainIconCompleted; for LoseEnd and OutOfTime it is
    // false and picks stageMainIcon.
    showsCompletedIcon = useActiveIcon;
    if (FlexibleSideContentGemModel *const model = SideContent())
        model->LoadThemeData(Delegate(this, &FlexibleSideContentStartPopup::OnThemeLoaded));
}

void FlexibleSideContentStartPopup::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    FlexibleSideContentGemModel *const model = SideContent();
    if (!theme || !model) {
        backing.Restore();
        titleBar.Restore();
        if (titleText)
            titleText->SetText(originalTitle);
        return;
    }
    backing.Load(*model, theme->startPopupBacking);
    titleBar.Load(*model, theme->titleBarImage);
    // A theme without stageMainIcon leaves the icon as it is.
    if (!theme->stageMainIcon.IsEmpty())
        stageIcon.Load(*model, showsCompletedIcon ? theme->stageMainIconCompleted : theme->stageMainIcon);
    if (titleText && !theme->titleBarTitleKey.empty())
        titleText->SetText(Services::Translation()->Translate(theme->titleBarTitleKey));
}

void FlexibleSideContentStartPopup::OnContinueButton() {
    FlexibleSideContentGemModel *const model = SideContent();
    if (!model)
        return Close();
    switch (Config().screenType) {
    case ScreenType::Start:
        if (!model->IsEnded())
            return TransitionToStart(*model);
        // The event has ended while the invitation was open.
        Config().screenType = ScreenType::OutOfTime;
        // The popup stays open with the new texts. The next click then finds OutOfTime and takes
        // the branch below, which ends the event.
        return SetupScreen();
    case ScreenType::LoseEnd:
    case ScreenType::WinEnd:
    case ScreenType::OutOfTime:
        // Asked before TerminateEvent, since the answer depends on the event that this call ends.
        const bool isAtStages = IsAtStages();
        model->TerminateEvent();
        // Leaving the event's world closes the popup, too.
        return isAtStages ? FlexibleSideContentLevelProgression::Leave(model) : Close();
    }
}

// The first test is needed: without it, a popup with no model in a world with no event would
// compare null with null and count as being at the stages.
bool FlexibleSideContentStartPopup::IsAtStages() const {
    return SideContent() && FlexibleSideContentLevelProgression::CurrentGemModel() == SideContent();
}

void FlexibleSideContentStartPopup::OnAndroidBackButton() {
    if (!IsAtStages())
        BasePopup::OnAndroidBackButton();
}

// Marks the invitation as seen, puts the info popup in line and closes this one. The stages are
// entered only when the info popup closes.
void FlexibleSideContentStartPopup::TransitionToStart(FlexibleSideContentGemModel &model) {
    model.SetStartPopupSeen(true);
    const auto info = FlexibleSideContentInfoPopupConfig::New(model.Id());
    // The info popup calls this however it is closed. The event may have ended while the popup was open.
    const Action enter(&model, [&model] {
        if (model.IsEnded())
            FlexibleSideContentStartPopupConfig::Open(model.Id(), ScreenType::OutOfTime);
        else
            FlexibleSideContentLevelProgression::Enter(model);
    });
    info->closeActions = info->affirmativeActions = {enter};
    // Has to come before Close, so that the info popup is already waiting when this one goes.
    Services::Popup()->SetNextPopup(info);
    Close();
}

// --- The info popup ---

void FlexibleSideContentGemInfoPopup::OnCreated() {
    BasePopup::OnCreated();
    instruction.Remember(instructionImage);
}

void FlexibleSideContentGemInfoPopup::Initialize() {
    if (auto *title = GetComponentInChildren<FlexibleSideContentTitle>(true))
        title->BindModel(SideContent());
    ApplyTheme();
}

void FlexibleSideContentGemInfoPopup::ApplyTheme() {
    if (FlexibleSideContentGemModel *const model = SideContent())
        model->LoadThemeData(Delegate(this, &FlexibleSideContentGemInfoPopup::OnThemeLoaded));
}

// Shows the theme's instruction picture, or the one recorded in OnCreated if the theme or the
// model is missing.
void FlexibleSideContentGemInfoPopup::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    if (theme && SideContent())
        instruction.Load(*SideContent(), theme->infoInstructionImage);
    else
        instruction.Restore();
}

// --- Before a stage ---

void FlexibleSideContentPreLevelPopup::OnCreated() {
    PreLevelPopup::OnCreated();
    background.Remember(backgroundImage);
    titleBar.Remember(titleBarImage);
    backing.Remember(backingImage);
}

// The theme is requested at each display, so a popup that is shown again takes the look of the
// event that is current then.
void FlexibleSideContentPreLevelPopup::Display() {
    PreLevelPopup::Display();
    ApplyTheme();
}

// This popup takes its event from the world the player is in, not from a configuration. In any
// other world nothing is requested and the pictures stay as they are.
void FlexibleSideContentPreLevelPopup::ApplyTheme() {
    if (auto *const model = FlexibleSideContentLevelProgression::CurrentGemModel())
        model->LoadThemeData(Delegate(this, &FlexibleSideContentPreLevelPopup::OnThemeLoaded));
}

void FlexibleSideContentPreLevelPopup::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    // Looked up anew, as the player may have left the event's world since the request. In that
    // case the recorded pictures return.
    FlexibleSideContentGemModel *const model = FlexibleSideContentLevelProgression::CurrentGemModel();
    if (!theme || !model) {
        for (const SideContentImage *image : {&background, &titleBar, &backing})
            image->Restore();
        return;
    }
    // Only a theme switches the title bar on. The branch above restores its sprite but leaves the
    // object's state alone.
    if (titleBarImage)
        titleBarImage->Host()->SetActive(true);
    background.Load(*model, theme->canvasBackground);
    titleBar.Load(*model, theme->titleBarImage);
    backing.Load(*model, theme->startPopupBacking);
}

// --- Descriptions ---

DESCRIBED_ENUM(FlexibleSideContentStartPopupConfig::ScreenType,
               "Tarrowby.FlexibleSideContentStartPopupConfig.ScreenType",
               {"Start", FlexibleSideContentStartPopupConfig::ScreenType::Start},
               {"LoseEnd", FlexibleSideContentStartPopupConfig::ScreenType::LoseEnd},
               {"WinEnd", FlexibleSideContentStartPopupConfig::ScreenType::WinEnd},
               {"OutOfTime", FlexibleSideContentStartPopupConfig::ScreenType::OutOfTime})
void FlexibleSideContentStartPopupConfig::Describe(TypeDescription<FlexibleSideContentStartPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&FlexibleSideContentStartPopupConfig::screenType>();
}
void FlexibleSideContentInfoPopupConfig::Describe(TypeDescription<FlexibleSideContentInfoPopupConfig> type) {
    type.Base<EventPopupConfig>();
}
void FlexibleSideContentStartPopup::Describe(TypeDescription<FlexibleSideContentStartPopup> type) {
    using Self = FlexibleSideContentStartPopup;
    // The SideContentImage members and originalTitle are left out, since OnCreated fills them from
    // the fields listed here.
    type.Base<BaseEventPopup<FlexibleSideContentStartPopupConfig>>()
        .Fields<&Self::buttonText, &Self::backingImage, &Self::titleBarImage, &Self::crossMark, &Self::mainIconImage,
                &Self::titleText, &Self::descriptionText, &Self::mainIcon, &Self::titleBarPart>()
        .Methods<&Self::OnContinueButton>();
}
void FlexibleSideContentGemInfoPopup::Describe(TypeDescription<FlexibleSideContentGemInfoPopup> type) {
    type.Base<BaseEventPopup<FlexibleSideContentInfoPopupConfig>>()
        .Fields<&FlexibleSideContentGemInfoPopup::instructionImage>();
}
void FlexibleSideContentPreLevelPopup::Describe(TypeDescription<FlexibleSideContentPreLevelPopup> type) {
    using Self = FlexibleSideContentPreLevelPopup;
    type.Base<PreLevelPopup>().Fields<&Self::backgroundImage, &Self::titleBarImage, &Self::backingImage>();
}
DESCRIBED_TYPE(FlexibleSideContentStartPopupConfig, "Tarrowby.FlexibleSideContentStartPopupConfig")
DESCRIBED_EVENT_POPUP(FlexibleSideContentInfoPopupConfig)
DESCRIBED_TYPE(FlexibleSideContentStartPopup, "Tarrowby.FlexibleSideContentStartPopup")
DESCRIBED_TYPE(FlexibleSideContentGemInfoPopup, "Tarrowby.FlexibleSideContentGemInfoPopup")
DESCRIBED_TYPE(FlexibleSideContentPreLevelPopup, "Tarrowby.FlexibleSideContentPreLevelPopup")

}
