#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// The types by which a cup finds its flow for each purpose among its components.
class ITournamentEventEndUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventProgressUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventEncourageUIFlow : public virtual Norvex::IUIFlow {};

}
