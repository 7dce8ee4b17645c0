/*
 * Reaches into the running game on behalf of tools: it drives and watches the flow's animator,
 * reads configuration labels, and deletes the local data folder. The animator is looked up again
 * for each use and never stored, so a game may start or end between two calls.
 */
#include "LevelEditor/Workbench/RunningGame.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Game/Flow/IGameController.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

// Null while no game runs.
static Animator *GameFlow() {
    const auto controller = Norvex::RootProjectContext::Instance()
                                ? Norvex::Services::Container().ResolveOpt<Tarrowby::IGameController>()
                                : nullptr;
    return controller ? &controller->StateAnimator() : nullptr;
}

// Without a running game the trigger is dropped, not kept for later.
void SetStateTrigger(std::string_view triggerName) {
    if (Animator *const flow = GameFlow())
        flow->SetTrigger(NameHash(triggerName));
}

// The states are taken by value because the routine outlives the call that starts it. It ends the
// same way on success and on time-out, so a caller who needs to know must look at the state
// himself.
Routine WaitForGameState(std::vector<std::string> states, float extraWait, float timeout) {
    constexpr float step = 0.25f;
    const auto isThere = [&states] {
        const Animator *const flow = GameFlow();
        return flow && std::ranges::any_of(
                           states, [&](const std::string &state) { return flow->CurrentState().Is(NameHash(state)); });
    };
    // Must be settled before the loop, which counts timeout down: a 0 would become -0.25 after one
    // step and look like an expired limit.
    const bool hasEnd = timeout > 0;
    while (!isThere()) {
        co_await WaitForSeconds(step);
        timeout -= step;
        // With a timeout of 1, the steps leave 0.75, 0.5, 0.25 and 0, so the loop gives up after
        // the fourth wait.
        if (hasEnd && timeout <= 0)
            break;
    }
    // This wait also follows a time-out.
    if (extraWait > 0)
        co_await WaitForSeconds(extraWait);
}

// A missing client and a client without labels both give nullopt, so callers never get an empty
// list.
std::pair<std::string, std::optional<std::vector<std::string>>> GetTavroInfo() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI();
    std::vector<std::string> labels = client ? client->ConfigLabels() : std::vector<std::string>();
    return {"Production", labels.empty() ? std::nullopt : std::optional(std::move(labels))};
}

void PurgeLocalAppData() {
    const std::filesystem::path &folder = Folders::PersistentData();
    if (!exists(folder))
        return Console::Log("No local app data found at " + folder.string() + "!");
    std::error_code error;
    // The error_code overload reports failure without throwing. Success is judged by whether the
    // folder is gone, so a partly emptied folder counts as a failure.
    remove_all(folder, error);
    if (exists(folder))
        Console::Error("Failed to purge local app data at " + folder.string() + "!");
    else
        Console::Log("Successfully purged local app data at " + folder.string() + "!");
}

}
