/*
 * Copies completed tutorials from the entry that StorePersistenceV3 hands over into the player's
 * state, and does nothing with another kind of persistence.
 */
#include "Game/Player/Tutorials.h"

#include "Engine/Services/Services.h"
#include "Engine/State/StorePersistenceV3.h"
#include "GameServices/Client.h"

namespace Tarrowby {

void Tutorials::Initialize() {
    gs::Client &client = *Norvex::Services::Client();
    const auto persistence = dynamic_cast<Norvex::StorePersistenceV3 *>(&client.Persistence());
    if (!persistence)
        return;
    persistence->TakeOver("Norvex.State.DefaultTutorials", [&](const Dictionary &entry) {
        // An old false is skipped, so it can't undo a completion in the state.
        for (const auto &[name, isCompleted] : entry)
            if (isCompleted == Value(true))
                SetCompleted(name, true);
        client.Update();
    });
}

}
