#pragma once

// What the teams screen asks of the leagues' tab on it.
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
