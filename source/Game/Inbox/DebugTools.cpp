/*
 * Adds a debug page whose buttons call the current inbox manager to clear sent messages and to add
 * or purge fake ones.
 */
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

MENU_TOOL(InboxV3Widget, "InboxV3") {
    const auto inbox = page.First<InboxV3Manager>();
    inbox.Button("Clear sent messages", &InboxV3Manager::DebugPurgeAllSentMessages);
    const DebugRow number = page.Number("Fake messages to add", 0);
    // The lambda keeps the row, not its number, and reads it when the button is pressed, so the 0
    // set above is just the starting value.
    inbox.Button("Add fake messages",
                 [number](InboxV3Manager &manager) { manager.DebugAddFakeMessages(number.Number()); });
    inbox.Button("Purge fake messages", &InboxV3Manager::DebugPurgeFakeMessages);
    page.Text("Be sure to press Enter after changing the number of fake messages to add. In order to see the effects "
              "of the Add and Purge buttons, you will need to either enter and leave a level, or close and relaunch "
              "the game. We do not immediately refresh the inbox in order to preserve the established inbox flow.");
}

}
