#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// By these an event's flow for a purpose is found among its components.
class IEventUIFlow : public virtual Norvex::IUIFlow {};
// From its badge, its tile on the welcome screen, or a link.
class IDefaultPopupFlow : public virtual Norvex::IUIFlow {};
class ILevelWonEvenUIFlow : public virtual Norvex::IUIFlow {};
class IMapProgressEventUIFlow : public virtual Norvex::IUIFlow {};
class IPvpEndEventUIFlow : public virtual Norvex::IUIFlow {};
// When the event begins for the player, once for each event.
class IActivateEventUIFlow : public virtual Norvex::IUIFlow {
public:
    virtual bool CanBegin() const = 0;
};
class ITournamentInfoPopupFlow : public virtual Norvex::IUIFlow {
public:
    // It then shows the event of this id.
    virtual void SetInfoPopUpConfigId(const std::string &id) = 0;
};

}
