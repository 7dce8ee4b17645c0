/*
 * Connects the player's components to the state that the client holds. The constructor subscribes
 * to the client's events and has changes applied when the app pauses. Keep adds components, and
 * the order of adding is the order in which they are bound, initialized, updated and searched.
 * Search caches its results as raw pointers to them.
 */
#include "Game/Player/User.h"

#include "Game/Player/Stats.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

namespace {

template <typename Step>
void TellEachComponent(const std::vector<std::unique_ptr<IUserComponent>> &components, const Step &step) {
    // An exception ends only the step of the component that threw it; the later ones still get
    // their turn.
    for (const std::unique_ptr<IUserComponent> &component : components) {
        try {
            step(*component);
        } catch (...) {
            Norvex::CaughtExceptionLogger::Error<User>();
        }
    }
}

}

BaseUser::BaseUser() : client(*Norvex::Services::Client()) {
    client.OnStateChange.Add(Delegate(this, &BaseUser::OnStateChange));
    client.OnStateVersionChange.Add(Delegate(this, &BaseUser::OnStateVersionChange));
    client.OnStateRecovered.Add(Delegate(this, &BaseUser::OnStateRecovered));
    // Deleting the player also ends the client, so the client may be gone at the last pause.
    Norvex::Services::Event()->AddEventHandler<Norvex::ApplicationPauseEvent>(Action(this, [this] {
        if (gs::GS::GetAPI())
            ApplyChanges();
    }));
}

// Destroys the components from last to first, because a component may refer to earlier ones.
BaseUser::~BaseUser() {
    // The answers point to components, so they must go first.
    answers.clear();
    while (!components.empty())
        components.pop_back();
}

// Fetches the dictionary anew on each call and returns a reference to the member root, whose
// content the next call replaces.
const Dictionary &BaseUser::StateData() const { return root = client.State(); }

void BaseUser::ApplyChanges() {
    client.Update();
    client.Persistence().Commit();
}

void BaseUser::SetHasPaid(int64_t date) {
    // Once HasPaid is nonzero, hasPaid keeps its date, while the last purchase takes every new
    // one.
    if (HasPaid() == 0)
        StateData().Set("hasPaid", date);
    GetComponent<Stats>()->Purchase().SetLastPurchaseAt(date);
}

std::optional<std::string> BaseUser::SocialId() const { return client.SocialId(); }

IUserComponent &BaseUser::Keep(std::unique_ptr<IUserComponent> component) {
    return *components.emplace_back(std::move(component));
}

size_t BaseUser::NewQuestion() {
    static size_t count = 0;
    return count++;
}

// Each question remembers how far it has searched, so no component is cast twice for it and the
// first match stays. A miss isn't final: after 3 components without a match, searched is 3, and
// the next call tests only those added since.
void *BaseUser::Search(size_t question, Cast cast) const {
    if (question >= answers.size())
        answers.resize(question + 1);
    Answer &answer = answers[question];
    while (!answer.component && answer.searched < components.size())
        answer.component = cast(*components[answer.searched++]);
    return answer.component;
}

void BaseUser::BindComponents() {
    for (const std::unique_ptr<IUserComponent> &component : components)
        if (const auto view = dynamic_cast<StateComponent *>(component.get()))
            view->Bind(StateData());
}

void BaseUser::InitializeComponents() {
    TellEachComponent(components, [](IUserComponent &component) { component.Initialize(); });
}

void BaseUser::UpdateComponents() {
    // This needs its own variable, because a component that calls StateData replaces root during
    // the loop.
    const Dictionary state = StateData();
    TellEachComponent(components, [&](IUserComponent &component) { component.UpdateStateDictionary(state); });
}

void BaseUser::Describe(TypeDescription<BaseUser> type) {
    type.Interface<Norvex::IUserStateService>().Interface<Norvex::IStorageService>();
}
DESCRIBED_TYPE(BaseUser, "Tarrowby.BaseUser")

}
