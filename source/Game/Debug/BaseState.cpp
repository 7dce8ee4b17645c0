#include "Game/Debug/BaseState.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Services.h"
#include "Engine/State/StorePersistenceV3.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/state/StateManager.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

void InsistOnState() {
    if (const auto injector = gs::GS::GetInjector())
        injector->GetService<gs::state::StateManager>().InsistOnTree();
}

void RestoreBaseState(const std::string &baseState) {
    const std::optional<std::string> text = ContentLoader::Current().LoadText(baseState);
    const Dictionary base = Kelvane::CommonSdk::JSON::Parse<Dictionary>(Require(text, baseState));
    gs::Client &client = *Norvex::Services::Client();
    Norvex::PersistenceExt::Clear(&client.Persistence());
    client.Persistence().Commit();
    const Dictionary state = client.State();
    state.Clear();
    for (const auto &[key, value] : base)
        state.Set(key, value);
    InsistOnState();
    client.Update();
}

}
