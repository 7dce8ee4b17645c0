#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

#include <optional>

namespace Tarrowby {

// The field in which the player writes his name. It provides the name to save, and has that checked first.
class PlayerNameEditorComponent final : public Component {
public:
    // The texts for a name that did not pass.
    static constexpr std::string_view INVALID_NAME = "clubs_name_invalid";
    static constexpr std::string_view CHECK_CONNECTION = "clubs_check_connection";

    // Raised when a check has ended, or if none was needed. Tells whether the name has passed.
    Signal<PlayerNameEditorComponent, bool> OnProfanityCheckComplete;
    Signal<PlayerNameEditorComponent> OnSubmissionChanged;

    void Setup();
    // Restores what was written before the editor was left. wasChecked is false if the check failed for want of a
    // connection.
    void SetupWithPreviousSubmission(const std::string &submission, bool profanityCheckPassed, bool wasChecked = true);
    void Cleanup();

    // Empty if the player has written no name of his own. The field then shows his name in the social network, or one
    // that the game has made up.
    const std::string &NameSubmission() const { return nameSubmission; }
    bool ProfanityCheckPassed() const { return profanityCheckPassed; }
    const std::string &LastCheckedName() const { return lastCheckedName; }
    bool CheckingName() const { return bool(runningCheck); }
    // Whether the last check ended without a result, so that it can be tried again.
    bool HasNoVerdict() const { return hasNoVerdict; }

    bool HasUnsavedChanges() const;
    bool HasVisibleUnsavedChanges() const { return HasUnsavedChanges() && !HasInvisibleInput(); }
    bool HasInvisibleInput() const;
    bool NeedsProfanityCheck() const;
    void RunProfanityCheck();
    // Ends the check without a result, and without a callback.
    void GiveUpProfanityCheck();
    void SaveSelection() const;

    static void Describe(TypeDescription<PlayerNameEditorComponent> type);

private:
    void OnDestroyed() override { Cleanup(); }

    void OnNameValueChanged();
    void OnTextFieldSubmit() { RunProfanityCheck(); }
    void OnEnterNameButtonClicked() { inputField->Activate(); }
    void HandleFbStatusChange();
    // isValid is empty if the check itself has failed.
    void OnRunProfanityCheckFinished(std::optional<bool> isValid);
    void UpdateNameSubmission();
    void ShowChecking(bool isChecking);
    void ShowLength();

    Ref<TextField> inputField;
    Ref<Label> nameCharacterLimitText;
    Ref<Button> submitButton;
    Ref<SceneObject> loadingIcon;

    // The player's first name in the social network.
    std::string fbName;
    std::string nameSubmission;
    // The name that is being checked. The field may have changed before the answer comes.
    std::string lastNameSubmittedForCheck;
    std::string lastCheckedName;
    bool lastVerdict = false;
    bool profanityCheckPassed = true;
    bool hasNoVerdict = false;
    // Exists while a check runs. Resetting it cancels the check's callback.
    std::optional<Target> runningCheck;
    Norvex::BusHandlers handlers;
};

}
