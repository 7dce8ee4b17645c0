#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <vector>

namespace Norvex {

// A part of a set. Once all parts exist, Initialize is called for each, with the set, so that the parts can find each
// other. Then Assemble is called for each.
class IComponent {
public:
    virtual ~IComponent() = default;

    virtual void Initialize(IComponent &initializer) {}
    virtual void Assemble() {}
};

// A component with an asset as its key, to distinguish it from others of its class.
class IBoundComponent {
public:
    virtual ~IBoundComponent() = default;
    virtual Ref<DataAsset> BindingKey() const = 0;
};

class IComponentSet : public IComponent {
public:
    virtual std::vector<IComponent *> Members() const = 0;

    // Returns the last member of this class, or null. With a key, only members that are bound to it count.
    template <typename T>
    T *TryGetComponent(const Ref<DataAsset> &bindingKey = {}) const {
        T *last = nullptr;
        for (IComponent *member : Members()) {
            T *found = dynamic_cast<T *>(member);
            const auto *bound = dynamic_cast<IBoundComponent *>(member);
            if (found && (!bindingKey || (bound && bound->BindingKey() == bindingKey)))
                last = found;
        }
        return last;
    }
};

// A part of a set that is a component in the scene.
class ComponentBehavior : public Component, public IComponent {
public:
    // Copies the whole scene object, and returns the copy's first ComponentBehavior.
    virtual ComponentBehavior *Clone() const;
    static void Describe(TypeDescription<ComponentBehavior> type);
};

class DefinedComponent;

// The designers' definition of a part, by which any number of such parts can be created.
class ComponentDefinition : public DataAsset {
public:
    virtual std::shared_ptr<IComponent> CreateComponent() const = 0;
    // Copies a part that this definition has created, with its current values. Throws a NotImplementedError unless a
    // subclass supports this.
    virtual std::shared_ptr<DefinedComponent> CloneComponent(const DefinedComponent &component) const;
    static void Describe(TypeDescription<ComponentDefinition> type);
};

// A part that knows the definition by which it was created.
class DefinedComponent : public IComponent, public Target {
public:
    Ref<const ComponentDefinition> definition;

    // Copies the part; objects behind pointers are shared. Throws a MissingReferenceError for a part without a
    // definition.
    std::shared_ptr<DefinedComponent> Clone() const { return definition->CloneComponent(*this); }
    // If the initializer is a set, calls Initialize with each of its members. Otherwise does nothing unless overridden.
    void Initialize(IComponent &initializer) override;
};

// Creates parts as copies of a prototype.
template <typename T>
class ComponentDefinitionOf : public ComponentDefinition {
public:
    T prototype;

    std::shared_ptr<IComponent> CreateComponent() const override {
        auto component = std::make_shared<T>(prototype);
        component->definition = this;
        return component;
    }
    std::shared_ptr<DefinedComponent> CloneComponent(const DefinedComponent &component) const override {
        return std::make_shared<T>(dynamic_cast<const T &>(component));
    }
    static void Describe(TypeDescription<ComponentDefinitionOf> type) {
        type.template Base<ComponentDefinition>().template Field<&ComponentDefinitionOf::prototype>("prototype");
    }
};

class ComponentSet final : public IComponentSet {
public:
    ComponentSet() = default;
    explicit ComponentSet(std::vector<std::shared_ptr<IComponent>> members) : members(std::move(members)) {}

    void Add(std::shared_ptr<IComponent> member) { members.push_back(std::move(member)); }
    std::vector<IComponent *> Members() const override;
    // Passes the initializer to every member.
    void Initialize(IComponent &initializer) override;

private:
    std::vector<std::shared_ptr<IComponent>> members;
};

class ComponentSetDefinition final : public ComponentDefinition {
public:
    std::vector<Ref<ComponentDefinition>> definitions;

    std::shared_ptr<IComponent> CreateComponent() const override;
    static void Describe(TypeDescription<ComponentSetDefinition> type);
};

// A component set whose members are components in the scene.
class ComponentSetBehavior final : public Component, public IComponentSet {
public:
    std::vector<IComponent *> Members() const override;
    // Copy and destroy the whole scene object.
    ComponentSetBehavior *Clone() const;
    void Dispose();

    static void Describe(TypeDescription<ComponentSetBehavior> type);

private:
    std::vector<Ref<ComponentBehavior>> members;
};

}
