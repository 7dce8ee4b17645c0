#pragma once

// The interfaces by which the hub of the teams screen uses its panels.
namespace Tarrowby {

class IClubSearchPanel {
public:
    virtual ~IClubSearchPanel() = default;
    virtual void RegisterActionSearchComplete() = 0;
    virtual void UnregisterActionSearchComplete() = 0;
};

class IClubInfoPanel {
public:
    virtual ~IClubInfoPanel() = default;
    virtual void CleanUp() = 0;
};

// The form for a new team.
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
