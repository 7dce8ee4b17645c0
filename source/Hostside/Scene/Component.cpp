#include "Hostside/Scene/Component.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/MissedSizes.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>
#include <array>
#include <typeinfo>

namespace Hostside {

Component::~Component() = default;

void Component::Describe(TypeDescription<Component> type) {
    type.Base<Object>().Abstract().Field<&Component::isEnabled>("enabled");
}
DESCRIBED_TYPE(Component, "Hostside.Component")

const std::string &Component::Name() const { return host ? host->Name() : Object::Name(); }

void Component::SetName(std::string name) { Require(host, "scene object").SetName(std::move(name)); }

void Component::SetEnabled(bool enabled) {
    isEnabled = enabled;
    UpdateTakingPart();
}

void Component::OnFixedStep() { Stage::Current().Dismiss(*this, FixedStep); }

void Component::OnUpdate() { Stage::Current().Dismiss(*this, Update); }

void Component::OnLateUpdate() { Stage::Current().Dismiss(*this, LateUpdate); }

bool Component::CanStartRoutines() const {
    if (host && host->isActiveInHierarchy && host->GetScene() && !isFinishing)
        return true;
    Console::Error("A routine cannot start on \"" + Name() + "\", because the object is inactive");
    return false;
}

void Component::CreateOnce() {
    if (isCreated || isFinishing || !host->isActiveInHierarchy)
        return;
    isCreated = true;
    Guarded([this] { OnCreated(); });
}

void Component::UpdateTakingPart() {
    const bool takesPart = isCreated && isEnabled && !isFinishing && host->isActiveInHierarchy;
    if (takesPart == isTakingPart)
        return;
    isTakingPart = takesPart;
    Stage &stage = Stage::Current();
    for (const Duty duty : {Start, FixedStep, Update, LateUpdate})
        takesPart ? stage.TakeUp(*this, duty) : stage.Leave(*this, duty);
    Guarded([this, takesPart] { takesPart ? OnEnabled() : OnDisabled(); });
    if (isTakingPart && MissedSizes::Take(*this))
        Guarded([this] { OnRectSizeChanged(); });
}

void Component::Finish() {
    if (std::exchange(isFinishing, true))
        return;
    UpdateTakingPart();
    MissedSizes::Take(*this);
    if (isCreated)
        Guarded([this] { End(); });
    StopAllRoutines();
    EndLife();
}

// --- Look-ups ---

Transform *ComponentAccess::GetTransform() const { return host->transform; }

Component *ComponentAccess::AddComponent(const Type &type) const {
    return Add(std::unique_ptr<Component>(type.New<Component>()));
}

Component *ComponentAccess::Add(std::unique_ptr<Component> component) const {
    return host->Attach(std::move(component));
}

// What the cast gives. It looks through all bases of the component's class, so it is asked but once for each class:
// that alone decides how far from the component's beginning the target lies, if there is one.
static void *RememberedCast(Component *component, void *(*cast)(Component *)) {
    struct Answer {
        const std::type_info *type;
        void *(*cast)(Component *);
        bool fits;
        ptrdiff_t distance;
    };
    // A later answer takes the place of an earlier one, so nothing grows.
    thread_local std::array<Answer, 4096> answers{};
    const std::type_info *const type = &typeid(*component);
    const size_t mixed = reinterpret_cast<uintptr_t>(type) / 8 * 31 + reinterpret_cast<uintptr_t>(cast) / 16;
    Answer &answer = answers[(mixed ^ mixed >> 12) % answers.size()];
    char *const beginning = reinterpret_cast<char *>(component);
    if (answer.type != type || answer.cast != cast) {
        char *const found = static_cast<char *>(cast(component));
        answer = {type, cast, found != nullptr, found ? found - beginning : 0};
    }
    return answer.fits ? beginning + answer.distance : nullptr;
}

void ComponentAccess::Search(Where where, bool includeInactive, Cast cast, Visitor visit, void *result) const {
    const auto searchObject = [&](const SceneObject &object) {
        if (!includeInactive && !object.isActiveInHierarchy)
            return false;
        for (const std::unique_ptr<Component> &component : object.components) {
            void *found = component->IsAlive() ? RememberedCast(component.get(), cast) : nullptr;
            if (found && visit(result, found))
                return true;
        }
        return false;
    };
    if (where == Where::Here) {
        searchObject(*host);
    } else if (where == Where::Above) {
        for (const Transform *level = host->transform; level && !searchObject(*level->host); level = level->parent) {
        }
    } else {
        const auto searchTree = [&](const auto &self, const SceneObject &object) -> bool {
            if (searchObject(object))
                return true;
            return std::ranges::any_of(object.transform->children,
                                       [&](const Transform *child) { return self(self, *child->host); });
        };
        searchTree(searchTree, *host);
    }
}

}
