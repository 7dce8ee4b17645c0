/*
 * Describes the social panel's events, and the enum that says which panel is asked for, under
 * their text names.
 */
#include "Game/Events/SocialPanelEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Pairs each text name with its value by hand. A value added to SocialPanelType has no name here
// until it is added to this list, and renaming one in the enum leaves its string as it was.
DESCRIBED_ENUM(SocialPanelType, "Tarrowby.SocialPanelType", {"Progress", SocialPanelType::Progress},
               {"Messages", SocialPanelType::Messages}, {"Airship", SocialPanelType::Airship},
               {"Settings", SocialPanelType::Settings}, {"BeeABuddy", SocialPanelType::BeeABuddy})

DESCRIBED_TYPE(HidingSocialPanelEvent, "Tarrowby.HidingSocialPanelEvent")
DESCRIBED_TYPE(CloseDropDownListSocialPanelEvent, "Tarrowby.CloseDropDownListSocialPanelEvent")
DESCRIBED_TYPE(KingOfTheIslandReadyEvent, "Tarrowby.KingOfTheIslandReadyEvent")
DESCRIBED_TYPE(RequestSocialPanelOpenEvent, "Tarrowby.RequestSocialPanelOpenEvent")
DESCRIBED_TYPE(OpenSocialPanelEvent, "Tarrowby.OpenSocialPanelEvent")
DESCRIBED_TYPE(SocialPanelSwapEvent, "Tarrowby.SocialPanelSwapEvent")
DESCRIBED_TYPE(CloseSocialPanelEvent, "Tarrowby.CloseSocialPanelEvent")
DESCRIBED_TYPE(SocialPanelHiddenEvent, "Tarrowby.SocialPanelHiddenEvent")

}
