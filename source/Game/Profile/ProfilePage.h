#pragma once

#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Profile/IProfilePanels.h"
#include "Game/Profile/PlayerProfileUIComponent.h"
#include "Game/Profile/UserStatsComponent.h"

#include "Engine/Services/BusHandlers.h"

namespace Norvex {
struct PopupClosedEvent;
}

// The page beside the map with the player's card, and its tab.
namespace Tarrowby {

// Shows the player's card, and below it one of three panels. It opens with the achievements, unless a RequestFriendsTab
// event follows. Any part may be missing.
class IslandCanvasV2ProfilePage final : public NavigationPageCanvasView {
public:
    void ScrollIntoView(const NavigationContext &context) override;
    void ScrolledOutOfView() override;

    void OnAchievementsTabClicked();
    void OnFriendsTabClicked();
    void OnInboxTabClicked();

    void SetAchievementsTabState(bool selected);
    void SetInboxTabState(bool selected);
    // Selects or deselects the tab. Hides it if the configuration or the player's age doesn't allow it.
    void SetFriendsTabState(bool selected);

    static void Describe(TypeDescription<IslandCanvasV2ProfilePage> type);

protected:
    void OnCreated() override;

private:
    void OnFriendsTabRequested();
    void OnInvitesUpdated();
    void ShowTab(const Ref<Image> &tab, const Ref<CanvasGroup> &panel, bool selected) const;
    void DeselectMessages() const;

    Ref<PlayerProfileUIComponent> profileCard;
    Ref<Sprite> selectedStateSprite;
    Ref<Sprite> unselectedStateSprite;

    Ref<Image> achievementsTabTexture;
    Ref<CanvasGroup> achievementsPanelCanvasGroup;
    Ref<IAirshipsViewerComponent> airshipsViewerComponent;
    Ref<UserStatsComponent> userStatsComponent;

    Ref<Image> friendsTabTexture;
    Ref<CanvasGroup> friendsPanelCanvasGroup;
    Ref<IFriendsPanelComponent> friendsPanel;

    Ref<Image> inboxTabTexture;
    Ref<CanvasGroup> inboxPanelCanvasGroup;
    Ref<IInboxPanelComponent> inboxPanel;
};

// The tab that leads to the profile page. Its notificationPip tells of an invitation, of unread messages, or that the
// player should link an account.
class IslandCanvasV2ProfileButton final : public IslandCanvasV2NavigatorButton {
public:
    void Bind() override;
    void Unbind() override;
    void RefreshNotificationPipState() override;

    static void Describe(TypeDescription<IslandCanvasV2ProfileButton> type);

private:
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    Norvex::BusHandlers handlers;
};

}
