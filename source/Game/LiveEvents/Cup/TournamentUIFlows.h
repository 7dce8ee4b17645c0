#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// By these a cup's flow for a purpose is found among its components.
class ITournamentEventEndUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventProgressUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventEncourageUIFlow : public virtual Norvex::IUIFlow {};

}
