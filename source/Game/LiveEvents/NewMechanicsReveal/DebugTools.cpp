/*
 * Builds the debug page of the portal event, which shows its requirements and progress, sets the
 * number of wins and forces the portal open or closed. AddAttachableQuest receives AddPortal as
 * the function that fills in the form.
 */
#include "Game/EventKit/Quests/AttachableQuest.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

using Bowl = NewMechanicsRevealQuestModel;

static void AddPortal(const DebugFormOf<Bowl> &bowl) {
    bowl.Text("Win Require Levels: {0}", &Bowl::WinRequireLevels, {.name = "WinRequireLevels"});
    bowl.Text("Can Portal Open: {0}", &Bowl::HasMetRequirementsToOpenThePortal, {.name = "CanPortalOpen"});
    bowl.Text("Is Portal Open: {0}", &Bowl::IsPortalOpen, {.name = "IsPortalOpen"});
    // Applying a number writes the state entry directly instead of playing through any wins.
    AddNumberToApply<Bowl>(bowl, "CurrentWinCount", "Current Progress:", "Apply", &Bowl::CurrentWinCount,
                           [](Bowl &event, int32_t wins) { event.SetStateData("currentWinCount", wins); });
    bowl.Text("Last Progress: {0}", &Bowl::LastProgress, {.name = "LastProgress"});
    bowl.Text("Progress: {0}", &Bowl::Progress, {.name = "Progress"});
    // Both buttons refresh afterwards, so that texts such as the portal's state show the result.
    const auto actions = bowl.Row();
    actions.Button("Open Portal", &Bowl::DebugForceOpenPortal, {.name = "ForceOpenPortal", .then = AfterEdit::Refresh});
    actions.Button("Close Portal", &Bowl::DebugClosePortal, {.name = "ClosePortal", .then = AfterEdit::Refresh});
}

MENU_TOOL(NewMechanicsRevealWidget, "Quest/NewMechanicsReveal") { AddAttachableQuest<Bowl>(page, &AddPortal); }

}
