#pragma once

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Toggle.h"

namespace Tarrowby {

struct PlayerAvatarPreviewSelected;
struct PlayerFramePreviewSelected;

// Lets the player choose an avatar and a frame from those that he owns, on two tabs, and shows them together. The
// choice is only a preview until it is saved.
class PlayerIconSelectorComponent final : public Component {
public:
    static constexpr size_t iconsPerRow = 3;

    Signal<PlayerIconSelectorComponent> OnSelectionChanged;

    void Setup();
    // Restores what was chosen before the editor was left.
    static void SetupWithPreviousSubmission(const std::string &avatarSubmission, const std::string &frameSubmission);
    void Cleanup();

    // What saving would store. An empty avatar is the picture of the social network.
    static const std::string &AvatarSubmission();
    static const std::string &FrameSubmission();

    bool HasUnsavedChanges() const;
    // The same as HasUnsavedChanges, since every change of an avatar or frame can be seen.
    bool HasVisibleUnsavedChanges() const { return HasUnsavedChanges(); }
    bool HasOnlyInvisibleInput() const { return !HasUnsavedChanges(); }
    void SaveSelection() const;

    static void Describe(TypeDescription<PlayerIconSelectorComponent> type);

private:
    void OnCreated() override;
    void OnDestroyed() override { Cleanup(); }

    void OnAvatarTabClicked();
    void OnFrameTabClicked();
    void OnPlayerFbImagePreviewSelected();
    void OnPlayerAvatarPreviewSelected(PlayerAvatarPreviewSelected &event);
    void OnPlayerFramePreviewSelected(PlayerFramePreviewSelected &event);
    void OnSelected();
    void UpdatePreview();

    Ref<PlayerIconComponent> iconPreview;
    Ref<ListView> icons;
    Ref<Toggle> avatarTabButton;
    Ref<Toggle> frameTabButton;
    Norvex::BusHandlers handlers;
};

}
