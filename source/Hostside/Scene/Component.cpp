/*
 * Takes a component through its life and finds components in the tree of objects. CreateOnce marks
 * it as created, UpdateTakingPart works out from its flags and its host whether it takes part and
 * enters it in the stage's lists or removes it, and Finish ends it for good. The flags change
 * before a subclass's own functions are called, since those may lead back into the same methods.
 * Search does the work for the typed look-ups of ComponentAccess.
 */
#include "Hostside/Scene/Component.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/MissedSizes.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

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
    // Set before the call, so that neither a nested call nor an exception in OnCreated can lead to
    // a second one.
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
    // Reads the field again instead of takesPart: OnEnabled may have switched the component off,
    // and the nested call has then already run OnDisabled.
    if (isTakingPart && MissedSizes::Take(*this))
        Guarded([this] { OnRectSizeChanged(); });
}

void Component::Finish() {
    if (std::exchange(isFinishing, true))
        return;
    // With isFinishing set, this can only take the component off the stage and call OnDisabled,
    // which therefore comes before End.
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

// The pointer that cast returns is already that of the wanted class, and visit must turn it back
// into exactly that class: an interface may lie at another address than the Component.
void ComponentAccess::Search(Where where, bool includeInactive, Cast cast, Visitor visit, void *result) const {
    const auto isLeftOut = [&](const SceneObject &object) { return !includeInactive && !object.isActiveInHierarchy; };
    const auto searchObject = [&](const SceneObject &object) {
        if (isLeftOut(object))
            return false;
        for (const std::unique_ptr<Component> &component : object.components) {
            void *found = component->IsAlive() ? cast(component.get()) : nullptr;
            if (found && visit(result, found))
                return true;
        }
        return false;
    };
    if (where == Where::Here) {
        searchObject(*host);
    } else if (where == Where::Above) {
        // An inactive ancestor is passed over, but the climb goes on, so an active parent is still
        // found from its inactive child.
        for (const Transform *level = host->transform; level && !searchObject(*level->host); level = level->parent) {
        }
    } else {
        const auto searchTree = [&](const auto &self, const SceneObject &object) -> bool {
            // Leaves out everything below an inactive object, since none of it is active.
            if (isLeftOut(object))
                return false;
            if (searchObject(object))
                return true;
            return std::ranges::any_of(object.transform->children,
                                       [&](const Transform *child) { return self(self, *child->host); });
        };
        searchTree(searchTree, *host);
    }
}

}
