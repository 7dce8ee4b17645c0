/*
 * Swaps the player's state for the content of a file: it reads, wipes the storage, fills the live
 * state, and finally has the client update.
 */
#include "Game/Debug/BaseState.h"

#include "Game/Player/InsistOnState.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Services.h"
#include "Engine/State/StorePersistenceV3.h"
#include "GameServices/Client.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

void RestoreBaseState(const std::string &baseState) {
    const std::optional<std::string> text = ContentLoader::Current().LoadText(baseState);
    // Loading and parsing come before any deletion, while the old state is still whole.
    const Dictionary base = Kelvane::CommonSdk::JSON::Parse<Dictionary>(Require(text, baseState));
    gs::Client &client = *Norvex::Services::Client();
    Norvex::PersistenceExt::Clear(&client.Persistence());
    client.Persistence().Commit();
    const Dictionary state = client.State();
    // Without this, keys that the file lacks would survive from the old player.
    state.Clear();
    for (const auto &[key, value] : base)
        state.Set(key, value);
    InsistOnState();
    client.Update();
}

}
