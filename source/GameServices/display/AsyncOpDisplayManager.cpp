/*
 * Holds the player's display record in memory and replaces it with what the backend answers.
 * Refreshing and the four kinds of change go through Send, which takes over the answer, persists
 * it and then raises OnDisplayChanged. The getters read the record without any request and fall
 * back to defaults for what it lacks. GetDisplayInfo asks about other players and leaves the
 * record alone.
 */
#include "GameServices/display/AsyncOpDisplayManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/state/StateManager.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::display {

using async::Failure;
using async::Success;

// The handle has to be there before the signals are connected, since they lead to Send, whose
// answer handler uses it unchecked.
void AsyncOpDisplayManager::OnConstructed() {
    // The key is the name of an older class, as in existing files.
    persistenceHandle = persistence.Register(*this, "gs.id.AsyncOpIdentityManager");
    stateManager.OnSocialConnect.Add(Delegate(this, &AsyncOpDisplayManager::OnSocialStatusChange));
    stateManager.OnSocialDisconnect.Add(Delegate(this, &AsyncOpDisplayManager::OnSocialStatusChange));
}

OptionalText AsyncOpDisplayManager::DisplayName() const {
    if (const OptionalText name = Lenient<std::string>(record, "n"))
        return name;
    // The id's first character is replaced: "c123" gives "pelloq123". The check for an empty id is
    // needed because substr(1) would throw on it.
    const OptionalText clientId = backend.ClientId();
    return clientId && !clientId->empty() ? OptionalText("pelloq" + clientId->substr(1)) : std::nullopt;
}

std::string AsyncOpDisplayManager::DisplayImage() const {
    return Lenient<std::string>(record, "i").value_or(ServerRoot::Address() + "/pelloq/avatar/default.png");
}

// Never returns null: without "d" the caller gets a new, empty dictionary.
Dictionary AsyncOpDisplayManager::DisplayData() const {
    const Dictionary own = DictionaryAt(record, "d");
    return own ? own : Dictionary();
}

void AsyncOpDisplayManager::RefreshDisplay(Success success, Failure failure) {
    Send("id.refresh", Dictionary(), success, failure);
}

void AsyncOpDisplayManager::ChangeDisplay(const OptionalText &name, const OptionalText &url, const Dictionary &data,
                                          Success success, Failure failure) {
    Send("id.setDisplay", {{"n", ToValue(name)}, {"i", ToValue(url)}, {"d", data ? data : Dictionary()}}, success,
         failure);
}

// Sends just the name, yet the answer replaces the whole record, as with the other changes.
void AsyncOpDisplayManager::ChangeDisplayName(const OptionalText &name, Success success, Failure failure) {
    Send("id.name", {{"n", ToValue(name)}}, success, failure);
}

void AsyncOpDisplayManager::ChangeDisplayImage(const OptionalText &url, Success success, Failure failure) {
    Send("id.image", {{"i", ToValue(url)}}, success, failure);
}

void AsyncOpDisplayManager::ChangeDisplayData(const Dictionary &data, Success success, Failure failure) {
    Send("id.data", {{"d", data ? data : Dictionary()}}, success, failure);
}

// Calls the helper itself rather than Send, so the answer neither overwrites the player's own
// record nor raises OnDisplayChanged.
void AsyncOpDisplayManager::GetDisplayInfo(const List &ids, Success success, Failure failure) {
    const auto helper = std::make_shared<async::AsyncOpHelper>(client, success, failure);
    if (!ids || ids.IsEmpty())
        helper->CallSuccess({{"info", Dictionary()}});
    helper->CallAsyncOp("id.display", {{"ids", ids}},
                        [](const Dictionary &answer) { return Dictionary{{"info", answer["d"]}}; });
}

// Nothing changes locally until the answer arrives, so a failed call leaves the old record in use.
void AsyncOpDisplayManager::Send(std::string_view name, const Dictionary &params, const Success &success,
                                 const Failure &failure) {
    const auto apply = [this](const Dictionary &answer) {
        // The record is replaced first, so that Persist stores the new values and listeners to the
        // signal read them from the getters.
        Take(answer);
        persistenceHandle->Persist();
        RaiseDisplayChanged();
        return answer;
    };
    std::make_shared<async::AsyncOpHelper>(client, success, failure)->CallAsyncOp(name, params, {this, apply});
}

// Replaces the record instead of merging into it: a key that is missing or null in the given
// dictionary is gone afterwards. Other keys are ignored, which keeps the record to its three known
// ones.
void AsyncOpDisplayManager::Take(const Dictionary &given) {
    record = Dictionary();
    for (const std::string_view key : {"n", "i", "d"})
        if (const Value value = ValueAt(given, key); !value.IsNull())
            record.Set(key, value);
}

// Nobody waits for this refresh, so both callbacks are empty. Listeners learn of a success through
// OnDisplayChanged.
void AsyncOpDisplayManager::OnSocialStatusChange() {
    RefreshDisplay([](const Dictionary &) {}, [](const APIError &) {});
}

void AsyncOpDisplayManager::Describe(TypeDescription<AsyncOpDisplayManager> type) {
    type.Constructor<async::AsyncOpManager &, backend::Backend &, persist::DeviceOnlyPersistence &,
                     state::StateManager &>();
}
DESCRIBED_TYPE(AsyncOpDisplayManager, "gs.display.AsyncOpDisplayManager")

}
