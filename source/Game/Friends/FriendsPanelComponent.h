#pragma once

#include "Game/Friends/FriendsListComponent.h"
#include "Game/Profile/IProfilePanels.h"

#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

class IInviteFlowModel;
class IInviteFlowProgressBar;

// Shares the player's invitation link. While the button is hidden, the layout leaves no room for it.
class InviteButtonComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}
    void ShowInLayout() const;
    void HideFromLayout() const;
    void OnButtonClicked();

    static void Describe(TypeDescription<InviteButtonComponent> type);

private:
    void OnShared(bool isShared);

    Ref<LayoutElement> layoutElement;
};

// The friends' panel of the profile page: the list, and what the player gets for inviting more. Its tab counts the
// friends who have come since he last looked.
class FriendsPanelComponent final : public Norvex::AbstractBindableComponent, public IFriendsPanelComponent {
public:
    void Bind() override {}
    void Unbind() override {}
    void OnPanelDisplayed() override;
    void OnTabDisplayed() override;

    static void Describe(TypeDescription<FriendsPanelComponent> type);

private:
    void ShowInviteButton(bool isShown) const;

    Ref<IInviteFlowProgressBar> progressBar;
    Ref<SceneObject> notificationPipObject;
    Ref<Label> notificationCountText;
    Ref<FriendsListComponent> friendsList;
    Ref<InviteButtonComponent> inviteButton;
};

}
