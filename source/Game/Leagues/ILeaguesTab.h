#pragma once

// The interfaces through which the teams screen uses the leagues' tab.
namespace Tarrowby {

class ILeaguesTab {
public:
    virtual ~ILeaguesTab() = default;
    virtual void OnShowLeaguesTabClicked(bool showPostJoinTabs) = 0;
};

class ILeaguesStandings {
public:
    virtual ~ILeaguesStandings() = default;
    virtual void CleanUp() = 0;
};

}
