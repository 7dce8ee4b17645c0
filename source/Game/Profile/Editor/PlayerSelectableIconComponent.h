#pragma once

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/CanvasGroup.h"

// The entries in the list of the profile's editor.
namespace Tarrowby {

struct PlayerAvatarPreviewSelected;
struct PlayerFramePreviewSelected;

// What an entry shows. One of the fields is set.
struct PlayerSelectableIconData {
    // Whether this is the social network's entry: a sign-in button, and afterwards the player's picture.
    bool fbSignInButton = false;
    std::string AvatarId = {};
    std::string FrameId = {};
};

// An avatar, a frame or the player's picture from the social network. A tap puts it into the preview.
class PlayerSelectableIconComponent final : public Component {
public:
    void SetupWithData(const PlayerSelectableIconData &newData);
    void SetVisible(bool isVisible);
    void SetSelected(bool isSelected);
    void Cleanup();
    void OnButtonClicked();

    static void Describe(TypeDescription<PlayerSelectableIconComponent> type);

private:
    void OnDestroyed() override { Cleanup(); }

    void ShowPicture();
    void OnPlayerFbImagePreviewSelected();
    void OnPlayerAvatarPreviewSelected(PlayerAvatarPreviewSelected &event);
    void OnPlayerFramePreviewSelected(PlayerFramePreviewSelected &event);
    void OnFbLoginCompleteEvent();
    void OnProfilePopulated();
    void HandleFbStatusChange();

    Ref<PlayerIconComponent> playerIcon;
    Ref<SceneObject> selectionFrame;
    Ref<CanvasGroup> canvasGroup;
    // Shown until the player has signed in.
    Ref<Sprite> fbSignInImage;
    Ref<SceneObject> fbLogo;

    PlayerSelectableIconData data;
    Norvex::BusHandlers handlers;
};

struct PlayerProfileIconRowScrollObjectData final : ScrollObjectData {
    PlayerProfileIconRowScrollObjectData() : ScrollObjectData(ScrollObjectTypeEnum::ProfileIcon) {}
    std::vector<PlayerSelectableIconData> Data;
};

class PlayerProfileIconRowItem final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void CleanupForDestroy() override;

    static void Describe(TypeDescription<PlayerProfileIconRowItem> type);

private:
    void CleanupIcons() const;

    std::vector<Ref<PlayerSelectableIconComponent>> iconComponents;
};

}
