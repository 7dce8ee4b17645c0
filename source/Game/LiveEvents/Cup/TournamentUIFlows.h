#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Norvex {
struct UnifiedRewardPopupConfig;
}

namespace Tarrowby {

class TournamentQuestModel;

// Shows what a cup has for the player, if there is anything: that he has risen, fallen or is about to, and how the
// season has ended. The cup may be gone.
void TellNewsOfCup(const std::string &id, const Action &onComplete, const std::string &source);
// The same on the rewards of its race, where there are some: one popup less.
void TellNewsOfCup(TournamentQuestModel &cup, Norvex::UnifiedRewardPopupConfig &rewards);

// By these a cup's flow for a purpose is found among its components.
class ITournamentEventEndUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventProgressUIFlow : public virtual Norvex::IUIFlow {};
class ITournamentEventEncourageUIFlow : public virtual Norvex::IUIFlow {};

}
