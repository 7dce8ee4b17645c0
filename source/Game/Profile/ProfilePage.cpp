/*
 * Switches the profile page between its achievements, friends and inbox panels, and keeps the
 * notification mark on the navigator's profile button up to date. Hidden panels stay active but
 * are transparent and take no input, so a panel's interactable flag also tells whether it is open.
 * Each tab's handler closes the other two panels before it opens its own. The button is
 * independent of the page: it works out its mark anew when messages, invites or logins change, or
 * when the settings are closed.
 */
#include "Game/Profile/ProfilePage.h"

#include "Game/Accounts/AccountValidators.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Invites/IInviteFlowModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The page ---

static bool HasFriendsTab() {
    // Asked at each use instead of being stored, so a change of the setting or the permission
    // counts from the next switch of tabs.
    return Services::Config()->Get<WendalSmallFeatureConfig>()->friendsTabEnabled &&
           IAgeGateService::IsGranted(AgePermission::SocialNetworks);
}

void IslandCanvasV2ProfilePage::OnCreated() {
    NavigationPageCanvasView::OnCreated();
    Services::Event()->AddEventHandler<RequestFriendsTab>(this, &IslandCanvasV2ProfilePage::OnFriendsTabRequested);
    Services::Event()->AddEventHandler<InviteUpdateEvent>(this, &IslandCanvasV2ProfilePage::OnInvitesUpdated);
}

void IslandCanvasV2ProfilePage::OnFriendsTabRequested() {
    // The request can come while there is no friends' tab. Going on would then close the other two
    // panels and open none, leaving the page empty.
    if (HasFriendsTab())
        OnFriendsTabClicked();
}

// Refreshes the notification on the friends' tab. While the friends' panel is open, there is none.
void IslandCanvasV2ProfilePage::OnInvitesUpdated() {
    if (friendsPanel && friendsPanelCanvasGroup && !friendsPanelCanvasGroup->IsInteractable())
        friendsPanel->OnTabDisplayed();
}

void IslandCanvasV2ProfilePage::ScrollIntoView(const NavigationContext &) {
    // Each visit starts with the achievements, whatever was open before. The parts below may be
    // absent from the page, hence the checks.
    OnAchievementsTabClicked();
    if (airshipsViewerComponent)
        airshipsViewerComponent->RefreshViews();
    if (friendsPanel)
        friendsPanel->OnTabDisplayed();
    if (profileCard)
        profileCard->OnCardDisplayed();
    if (userStatsComponent)
        userStatsComponent->OnScrolledInto();
}

void IslandCanvasV2ProfilePage::ScrolledOutOfView() {
    DeselectMessages();
    // This ends the card's guide while the page is out of view. ScrollIntoView starts it again
    // through OnCardDisplayed.
    if (profileCard)
        profileCard->OnCardLeft();
}

void IslandCanvasV2ProfilePage::OnAchievementsTabClicked() {
    DeselectMessages();
    SetInboxTabState(false);
    SetFriendsTabState(false);
    SetAchievementsTabState(true);
}

void IslandCanvasV2ProfilePage::OnFriendsTabClicked() {
    DeselectMessages();
    SetInboxTabState(false);
    SetAchievementsTabState(false);
    SetFriendsTabState(true);
}

// Messages aren't deselected here, because they belong to the panel that is being opened. The
// other two handlers do it, as they leave the inbox.
void IslandCanvasV2ProfilePage::OnInboxTabClicked() {
    SetFriendsTabState(false);
    SetAchievementsTabState(false);
    SetInboxTabState(true);
}

void IslandCanvasV2ProfilePage::SetAchievementsTabState(bool selected) {
    ShowTab(achievementsTabTexture, achievementsPanelCanvasGroup, selected);
}

void IslandCanvasV2ProfilePage::SetInboxTabState(bool selected) {
    ShowTab(inboxTabTexture, inboxPanelCanvasGroup, selected);
    // Closing goes through this method too, so the panel is told only when it opens.
    if (selected && inboxPanel)
        inboxPanel->OnPanelDisplayed();
}

void IslandCanvasV2ProfilePage::SetFriendsTabState(bool selected) {
    // Read once, so that the tab, its panel and the refresh agree with each other. Closing the
    // panel also comes through here, so each switch of tabs updates whether the friends' tab is
    // visible. Without the permission, even a call with true hides the tab and keeps the panel
    // closed.
    const bool hasTab = HasFriendsTab();
    if (friendsTabTexture)
        friendsTabTexture->Host()->SetActive(hasTab);
    ShowTab(friendsTabTexture, friendsPanelCanvasGroup, selected && hasTab);
    if (selected && hasTab && friendsPanel)
        friendsPanel->OnPanelDisplayed();
}

void IslandCanvasV2ProfilePage::ShowTab(const Ref<Image> &tab, const Ref<CanvasGroup> &panel, bool selected) const {
    if (tab)
        tab->SetSprite((selected ? selectedStateSprite : unselectedStateSprite).Get());
    if (!panel)
        return;
    // The three settings belong together. With the alpha alone at 0, a closed panel would be
    // invisible but could still catch taps meant for the open one.
    panel->SetAlpha(selected ? 1 : 0);
    panel->SetInteractable(selected);
    panel->SetBlocksRaycasts(selected);
}

void IslandCanvasV2ProfilePage::DeselectMessages() const {
    if (inboxPanel)
        inboxPanel->DeselectAllMessages();
}

// --- The tab ---

static std::array<const Type *, 4> ProfileNews() {
    // The events are listed as type objects so that Bind can register one handler for all of them
    // in a loop.
    return {&Type::Of<InboxUpdateEvent>(), &Type::Of<InviteUpdateEvent>(), &Type::Of<LogoutEvent>(),
            &Type::Of<LoginSuccessEvent>()};
}

template <typename Manager>
static bool HasUnreadMessages() {
    const ServiceRef<Manager> inbox;
    // A manager that isn't bound counts as having no unread messages.
    return inbox && inbox->UnreadMessageCount() > 0;
}

void IslandCanvasV2ProfileButton::Bind() {
    IslandCanvasV2NavigatorButton::Bind();
    for (const Type *event : ProfileNews())
        handlers.Add(*event, this, &IslandCanvasV2ProfileButton::RefreshNotificationPipState);
    // Registered apart from the others because its handler needs the event itself, to tell which
    // popup was closed.
    handlers.Add<PopupClosedEvent>(this, &IslandCanvasV2ProfileButton::OnPopupClosed);
}

void IslandCanvasV2ProfileButton::Unbind() { handlers.Remove(); }

void IslandCanvasV2ProfileButton::OnPopupClosed(PopupClosedEvent &event) {
    // An event may come without a configuration. It is then ignored, like the closing of popups
    // other than the settings.
    if (event.PopupConfig && event.PopupConfig->type == CanvasViewType::SETTINGS)
        RefreshNotificationPipState();
}

void IslandCanvasV2ProfileButton::RefreshNotificationPipState() {
    const auto invites = FindFirstAchievement<IInviteFlowModel>();
    // One reason is enough to show the mark. With no invite flow found and both inboxes at 0
    // unread messages, the prompt to connect an account decides alone.
    notificationPip->SetActive((invites && invites->CanShowProfilePip()) || HasUnreadMessages<IInboxManager>() ||
                               HasUnreadMessages<IInboxV3Manager>() || LinkPopupValidator::ShouldPromptSocialConnect());
}

void IslandCanvasV2ProfilePage::Describe(TypeDescription<IslandCanvasV2ProfilePage> type) {
    using Self = IslandCanvasV2ProfilePage;
    // The handlers of the three tabs are listed too, so they can be reached through the type's
    // description as well as by direct calls.
    type.Base<NavigationPageCanvasView>()
        .Fields<&Self::profileCard, &Self::selectedStateSprite, &Self::unselectedStateSprite,
                &Self::achievementsTabTexture, &Self::achievementsPanelCanvasGroup, &Self::airshipsViewerComponent,
                &Self::userStatsComponent, &Self::friendsTabTexture, &Self::friendsPanelCanvasGroup,
                &Self::friendsPanel, &Self::inboxTabTexture, &Self::inboxPanelCanvasGroup, &Self::inboxPanel>()
        .Methods<&Self::OnAchievementsTabClicked, &Self::OnFriendsTabClicked, &Self::OnInboxTabClicked>();
}
void IslandCanvasV2ProfileButton::Describe(TypeDescription<IslandCanvasV2ProfileButton> type) {
    type.Base<IslandCanvasV2NavigatorButton>();
}
DESCRIBED_TYPE(IslandCanvasV2ProfilePage, "Tarrowby.IslandCanvasV2ProfilePage")
DESCRIBED_TYPE(IslandCanvasV2ProfileButton, "Tarrowby.IslandCanvasV2ProfileButton")

}
