/*
 * Binds objects to dictionaries of the client's state and binds them again when that state is
 * replaced, since a held dictionary belongs to one particular tree. StateDictionaryWrapper does so
 * on FinishUserStateChangeEvent, ClientState on the client's own signal.
 */
#include "Engine/State/UntypedDictionaryWrapper.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "GameServices/Client.h"
#include "GameServices/state/StateManager.h"

namespace Norvex {

StateDictionaryWrapper::StateDictionaryWrapper(std::vector<std::string> keys) : keys(std::move(keys)) {
    SetupDictionary();
    // An override of OnUserStateChange must call the base version, or `dict` keeps referring to
    // the old tree.
    Services::Event()->AddEventHandler<FinishUserStateChangeEvent>(this, &StateDictionaryWrapper::OnUserStateChange);
}

void StateDictionaryWrapper::SetupDictionary() {
    dict = UntypedDictionaryHelper::GetDictionaryToWrap(Services::Client()->State(), keys);
}

ClientState::ClientState() : dictionary(Services::Client()->State()) {
    Services::Client()->OnStateChange.Add(Delegate(this, &ClientState::OnStateChange));
}

void ClientState::OnStateChange(const gs::state::StateEventArgs &) { dictionary = Services::Client()->State(); }

}
