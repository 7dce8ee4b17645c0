#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// These interfaces mark an event's flows by their purpose, so that each is found among the event's components.
class IEventUIFlow : public virtual Norvex::IUIFlow {};
// Opened from the event's badge, its tile on the welcome screen, or a link.
class IDefaultPopupFlow : public virtual Norvex::IUIFlow {};
class ILevelWonEvenUIFlow : public virtual Norvex::IUIFlow {};
class IMapProgressEventUIFlow : public virtual Norvex::IUIFlow {};
class IPvpEndEventUIFlow : public virtual Norvex::IUIFlow {};
// Opened when the event begins for the player, once for each event.
class IActivateEventUIFlow : public virtual Norvex::IUIFlow {
public:
    virtual bool CanBegin() const = 0;
};
class ITournamentInfoPopupFlow : public virtual Norvex::IUIFlow {
public:
    // Sets the id of the event that the flow is to show.
    virtual void SetInfoPopUpConfigId(const std::string &id) = 0;
};

}
