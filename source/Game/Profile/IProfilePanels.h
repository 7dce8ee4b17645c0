#pragma once

// The components that the map's profile page is made of.
namespace Tarrowby {

class IPlayerProfileUIComponent {
public:
    virtual ~IPlayerProfileUIComponent() = default;
    virtual void OnCardDisplayed() = 0;
};

class IAirshipsViewerComponent {
public:
    virtual ~IAirshipsViewerComponent() = default;
    virtual void RefreshViews() = 0;
};

class IUserStatsComponent {
public:
    virtual ~IUserStatsComponent() = default;
    virtual void OnScrolledInto() = 0;
};

class IFriendsPanelComponent {
public:
    virtual ~IFriendsPanelComponent() = default;
    // The page comes into view; its own tab is chosen.
    virtual void OnTabDisplayed() = 0;
    virtual void OnPanelDisplayed() = 0;
};

class IInboxPanelComponent {
public:
    virtual ~IInboxPanelComponent() = default;
    virtual void OnPanelDisplayed() = 0;
    virtual void DeselectAllMessages() = 0;
};

}
