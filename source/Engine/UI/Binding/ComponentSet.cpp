/*
 * Builds sets of parts, from definition assets or from scene components, and passes them to each
 * other for set-up. A set definition asks each of its definitions for a part and collects the
 * results in a ComponentSet, which shares ownership of them. Initialize then travels down: a set
 * forwards the initializer to its members, and a defined part that is given a set unfolds it into
 * single members.
 */
#include "Engine/UI/Binding/ComponentSet.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

ComponentBehavior *ComponentBehavior::Clone() const { return Instantiate(Host())->GetComponent<ComponentBehavior>(); }

void ComponentBehavior::Describe(TypeDescription<ComponentBehavior> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(ComponentBehavior, "Norvex.ComponentBehavior")

std::shared_ptr<DefinedComponent> ComponentDefinition::CloneComponent(const DefinedComponent &) const {
    throw NotImplementedError("What " + Name() + " makes cannot be cloned");
}

void ComponentDefinition::Describe(TypeDescription<ComponentDefinition> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ComponentDefinition, "Norvex.ComponentDefinition")

void DefinedComponent::Initialize(IComponent &initializer) {
    // The call in the loop is virtual, so a subclass's override receives the members one by one,
    // and nested sets are unfolded in the same way. An override has to pass sets on to this method
    // to keep that.
    if (auto *set = dynamic_cast<IComponentSet *>(&initializer)) {
        for (IComponent *member : set->Members())
            Initialize(*member);
    }
}

std::vector<IComponent *> ComponentSet::Members() const {
    // The pointers don't own the parts, so they must not outlive the set's hold on them.
    std::vector<IComponent *> all;
    for (const std::shared_ptr<IComponent> &member : members)
        all.push_back(member.get());
    return all;
}

void ComponentSet::Initialize(IComponent &initializer) {
    for (const std::shared_ptr<IComponent> &member : members)
        member->Initialize(initializer);
}

std::shared_ptr<IComponent> ComponentSetDefinition::CreateComponent() const {
    auto set = std::make_shared<ComponentSet>();
    for (const Ref<ComponentDefinition> &definition : definitions) {
        if (definition)
            set->Add(definition->CreateComponent());
    }
    return set;
}

void ComponentSetDefinition::Describe(TypeDescription<ComponentSetDefinition> type) {
    type.Base<ComponentDefinition>().Fields<&ComponentSetDefinition::definitions>();
}
DESCRIBED_TYPE(ComponentSetDefinition, "Norvex.ComponentSetDefinition")

std::vector<IComponent *> ComponentSetBehavior::Members() const {
    std::vector<IComponent *> all;
    // Empty entries are left out, so callers get no null pointers.
    for (const Ref<ComponentBehavior> &member : members) {
        if (member)
            all.push_back(member.Get());
    }
    return all;
}

ComponentSetBehavior *ComponentSetBehavior::Clone() const { return Instantiate(this); }

void ComponentSetBehavior::Dispose() { Destroy(Host()); }

void ComponentSetBehavior::Describe(TypeDescription<ComponentSetBehavior> type) {
    type.Base<Component>().Fields<&ComponentSetBehavior::members>();
}
DESCRIBED_TYPE(ComponentSetBehavior, "Norvex.ComponentSetBehavior")

}
