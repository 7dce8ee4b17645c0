/*
 * Binds a handler to the client's persistence instead of a parent's dictionary. Setup registers
 * it, Recover takes over stored data, and Save only asks for a late update, in which OnLateUpdate
 * flushes the dictionary.
 */
#include "Engine/State/PersistableStateHandler.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Norvex {

constexpr std::string_view REINITIALIZE_WARNING = "PersistableStateHandler's should not be reinitialized";

PersistableStateHandler::~PersistableStateHandler() {
    EndLife();
    if (handle)
        handle->Unregister();
}

void PersistableStateHandler::Setup(const Dictionary &) {
    // Comes before registering, so that it can't wipe recovered data, and the handler has a usable
    // dictionary even if nothing was stored.
    state = Dictionary();
    handle = Services::Client()->Persistence().Register(*this);
}

void PersistableStateHandler::Reinitialize(const Dictionary &) {
    Services::GetLogger(Type::OfObject(*this)).Warn(REINITIALIZE_WARNING);
}

void PersistableStateHandler::SetValue(std::string_view valueKey, Value value) {
    // The base class's SetValue would notify the listeners a second time.
    SetValueDontNotify(valueKey, std::move(value));
    SaveAndNotifyListeners();
}

void PersistableStateHandler::Recover(const std::string &, uint32_t, const Dictionary &data) {
    state = data;
    NotifyListeners();
}

void PersistableStateHandler::Save() { Services::Async()->AddUpdateReceiver(*this); }

void PersistableStateHandler::OnLateUpdate() {
    // Signs off again, so that one Save doesn't cause a flush in every frame.
    Services::Async()->RemoveUpdateReceiver(*this);
    Services::Client()->Persistence().Flush(*this);
}

void PersistableStateHandler::Describe(TypeDescription<PersistableStateHandler> type) {
    type.Base<StateHandler>().Interface<gs::persist::Persistable>();
}
DESCRIBED_TYPE(PersistableStateHandler, "Norvex.State.PersistableStateHandler")

}
