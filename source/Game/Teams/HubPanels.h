#pragma once

// What the hub of the teams screen asks of the panels beside it.
namespace Tarrowby {

// The search panel.
class IClubSearchPanel {
public:
    virtual ~IClubSearchPanel() = default;
    virtual void RegisterActionSearchComplete() = 0;
    virtual void UnregisterActionSearchComplete() = 0;
};

// The team-information panel.
class IClubInfoPanel {
public:
    virtual ~IClubInfoPanel() = default;
    virtual void CleanUp() = 0;
};

// The form for a new team, and the one for its name.
class IClubCreatePanel {
public:
    virtual ~IClubCreatePanel() = default;
    virtual void Setup() = 0;
};
class IClubEnterTeamNamePanel {
public:
    virtual ~IClubEnterTeamNamePanel() = default;
    virtual void Setup() = 0;
};

class IClubsEditPanel {
public:
    virtual ~IClubsEditPanel() = default;
    virtual void Setup() = 0;
    virtual void Refresh() = 0;
};

}
