/*
 * Gives the events about signing in, linking accounts and restoring progress the names by which
 * they are known outside C++. There is one line for each event struct of the header, and no other
 * logic.
 */
#include "Game/Events/AccountEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The string is written out by hand and doesn't follow the struct. Renaming the C++ type leaves
// the event's name as it was, while changing the string breaks whatever looks the event up by it.
DESCRIBED_TYPE(AuthLinkResultEvent, "Tarrowby.AuthLinkResultEvent")
DESCRIBED_TYPE(AuthAlreadyLinkToAnotherPlayerEvent, "Tarrowby.AuthAlreadyLinkToAnotherPlayerEvent")
DESCRIBED_TYPE(SocialConnectEnd, "Tarrowby.SocialConnectEnd")
DESCRIBED_TYPE(ContinueAsGuest, "Tarrowby.ContinueAsGuest")
DESCRIBED_TYPE(RestoreProgressCompleteEvent, "Tarrowby.RestoreProgressCompleteEvent")
DESCRIBED_TYPE(RestoreProgressQuickPopupHideEvent, "Tarrowby.RestoreProgressQuickPopupHideEvent")
DESCRIBED_TYPE(RestoreProgressPopupFloatUpText, "Tarrowby.RestoreProgressPopupFloatUpText")
DESCRIBED_TYPE(AuthUnlinkResultEvent, "Tarrowby.AuthUnlinkResultEvent")
DESCRIBED_TYPE(GoogleLoginCompleteEvent, "Tarrowby.GoogleLoginCompleteEvent")
DESCRIBED_TYPE(SiwaLoginCompleteEvent, "Tarrowby.SiwaLoginCompleteEvent")
DESCRIBED_TYPE(PlayerSignedIn, "Tarrowby.PlayerSignedIn")
DESCRIBED_TYPE(PlayerChanging, "Tarrowby.PlayerChanging")
DESCRIBED_TYPE(PlayerIdChanged, "Tarrowby.PlayerIdChanged")
DESCRIBED_TYPE(PlayerIdNotChanged, "Tarrowby.PlayerIdNotChanged")

}
