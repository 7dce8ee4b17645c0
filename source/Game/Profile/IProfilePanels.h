#pragma once

// Components of the map's profile page that belong to other features.
namespace Tarrowby {

class IAirshipsViewerComponent {
public:
    virtual ~IAirshipsViewerComponent() = default;
    virtual void RefreshViews() = 0;
};

class IFriendsPanelComponent {
public:
    virtual ~IFriendsPanelComponent() = default;
    // Called when the panel's tab has been chosen.
    virtual void OnPanelDisplayed() = 0;
    // Called to refresh the panel's tab, for example when the profile page comes into view.
    virtual void OnTabDisplayed() = 0;
};

class IInboxPanelComponent {
public:
    virtual ~IInboxPanelComponent() = default;
    virtual void OnPanelDisplayed() = 0;
    virtual void DeselectAllMessages() = 0;
};

}
