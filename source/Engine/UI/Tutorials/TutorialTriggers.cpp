/*
 * Names the four trigger types for the type description system; their behaviour comes entirely
 * from the template in the header.
 */
#include "Engine/UI/Tutorials/TutorialTriggers.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"

namespace Norvex {

DESCRIBED_TYPE(AppItemClickedTrigger, "Norvex.AppItemClickedTrigger")
DESCRIBED_TYPE(NextButtonTrigger, "Norvex.NextButtonTrigger")
DESCRIBED_TYPE(PopupClickedTrigger, "Norvex.PopupClickedTrigger")
DESCRIBED_TYPE(TutorialPopupHiddenTrigger, "Norvex.TutorialPopupHiddenTrigger")

}
