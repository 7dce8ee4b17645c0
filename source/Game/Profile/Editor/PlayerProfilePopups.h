#pragma once

#include "Game/Profile/Editor/PlayerIconSelectorComponent.h"
#include "Game/Profile/Editor/PlayerNameEditorComponent.h"
#include "Game/Profile/PlayerProfileGuides.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/PopupConfigs.h"

// The popups in which the player edits the profile, and the one that invites him to.
namespace Tarrowby {

// The unsaved choices that the popups hand to each other.
struct PlayerProfileSubmission {
    bool ProfanityCheckPassed = true;
    // False if the check could not be made.
    bool NameWasChecked = true;
    std::string NameSubmission;
    std::string AvatarSubmission;
    std::string FrameSubmission;
};

struct PlayerProfileEditPopupConfig final : Norvex::PopupConfig, PlayerProfileSubmission {
    PlayerProfileEditPopupConfig() { type = CanvasViewType::PLAYER_PROFILE_EDIT_POPUP; }
    static void Describe(TypeDescription<PlayerProfileEditPopupConfig> type);

    bool FromUnsavedChangesPopup = false;
};

struct PlayerProfileUnsavedChangesPopupConfig final : Norvex::PopupConfig, PlayerProfileSubmission {
    PlayerProfileUnsavedChangesPopupConfig() { type = CanvasViewType::PLAYER_PROFILE_UNSAVED_CHANGES_POPUP; }
    static void Describe(TypeDescription<PlayerProfileUnsavedChangesPopupConfig> type);
};

// The save button of both popups. While it is disabled, another button lies over it, which tells why.
struct ProfileSaveButton {
    Ref<OverlayMessageComponent> overlayMessage;
    Ref<ButtonStateController> saveButton;
    Ref<SceneObject> disabledSaveButton;

    void SetEnabled(bool isEnabled) const;
    void ShowOverlayMessage(std::string_view textKey) const;

    static void Describe(TypeDescription<ProfileSaveButton> type);
};

// The editor of the profile. Checks a changed name before saving and before closing. If changes are left unsaved,
// PlayerProfileUnsavedChangesPopup then offers to save them.
class PlayerProfileEditPopup final : public BasePopup<PlayerProfileEditPopupConfig> {
public:
    void Display() override;
    void Close() override;

    static void Describe(TypeDescription<PlayerProfileEditPopup> type);

private:
    bool Setup() override;

    void OnSaveButtonClicked();
    void OnDisabledSaveButtonClicked();
    void OnNameSubmissionChanged();
    void OnProfileChanged();
    void OnProfanityCheckComplete(bool passed);

    void ExplainRefusal() const;
    void SaveSelections() const;
    void QueueUnsavedChangesPopup() const;
    void FinishClosing();
    void Cleanup();

    Ref<PlayerProfileEditPopupFtueController> ftueController;
    Ref<PlayerIconSelectorComponent> iconSelector;
    Ref<PlayerNameEditorComponent> nameEditor;
    ProfileSaveButton saving;

    bool closeOnProfanityCheckComplete = false;
    bool closeOnProfanityCheckPass = false;
    // The result of the last check; empty if the name has changed since.
    std::optional<bool> profanityCheckValue;
};

class PlayerProfileUnsavedChangesPopup final : public BasePopup<PlayerProfileUnsavedChangesPopupConfig> {
public:
    static void Describe(TypeDescription<PlayerProfileUnsavedChangesPopup> type);

private:
    bool Setup() override;
    void OnAndroidBackButton() override;

    // Leads back to the editor.
    void OnCloseButtonClicked();
    void OnSaveButtonClicked();
    void OnDisabledSaveButtonClicked();
    void OnDiscardButtonClicked() { Close(); }

    ProfileSaveButton saving;
};

struct PlayerProfileWelcomePopupConfig final : Norvex::PopupConfig {
    PlayerProfileWelcomePopupConfig() { type = CanvasViewType::PLAYER_PROFILE_WELCOME_POPUP; }
    static void Describe(TypeDescription<PlayerProfileWelcomePopupConfig> type);
};

// Invites the player to edit the profile. After the popup the map shows the profile, unless the player declines; then
// the guides don't come either.
class PlayerProfileWelcomePopup final : public BasePopup<PlayerProfileWelcomePopupConfig> {
public:
    static void ScrollToProfileTab();

    static void Describe(TypeDescription<PlayerProfileWelcomePopup> type);

private:
    bool Setup() override;
    void OnContinueButtonClicked() { Close(); }
    void Decline();
};

}
