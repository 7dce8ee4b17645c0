#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// A cup has several flows among its components. These interfaces tell which flow serves which purpose.
class ITournamentEventEndUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventProgressUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventEncourageUIFlow : public virtual Norvex::IUIFlow {};

}
