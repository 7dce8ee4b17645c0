#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <vector>

namespace Norvex {

// A part that is put together with others: first each is shown the set of all, to keep the peers it needs; then all
// are assembled.
class IComponent {
public:
    virtual ~IComponent() = default;

    virtual void Initialize(IComponent &initializer) {}
    virtual void Assemble() {}
};

// Can be told from others of its class by the asset that it is bound to.
class IBoundComponent {
public:
    virtual ~IBoundComponent() = default;
    virtual Ref<DataAsset> BindingKey() const = 0;
};

class IComponentSet : public IComponent {
public:
    virtual std::vector<IComponent *> Members() const = 0;

    // The last member of the class; with a key, the last that is bound to it. Or none.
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

// A part that stands in the scene.
class ComponentBehavior : public Component, public IComponent {
public:
    // Copies its whole scene object, and gives the first part on the copy.
    virtual ComponentBehavior *Clone() const;
    static void Describe(TypeDescription<ComponentBehavior> type);
};

class DefinedComponent;

// Authors a part, and makes as many as are asked for.
class ComponentDefinition : public DataAsset {
public:
    virtual std::shared_ptr<IComponent> CreateComponent() const = 0;
    // Of one that it has made, as that is now. A NotImplementedError where it makes no single parts.
    virtual std::shared_ptr<DefinedComponent> CloneComponent(const DefinedComponent &component) const;
    static void Describe(TypeDescription<ComponentDefinition> type);
};

// A part that knows what it was made from.
class DefinedComponent : public IComponent, public Target {
public:
    Ref<const ComponentDefinition> definition;

    // Shares what it holds by pointer. Only its definition knows how: without one this is a MissingReferenceError.
    std::shared_ptr<DefinedComponent> Clone() const { return definition->CloneComponent(*this); }
    // Each member of a set by itself.
    void Initialize(IComponent &initializer) override;
};

// Its parts are copies of the prototype.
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
    // Shows it to every member.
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

// Parts of a scene that are handed around as a set.
class ComponentSetBehavior final : public Component, public IComponentSet {
public:
    std::vector<IComponent *> Members() const override;
    // Both concern its whole scene object.
    ComponentSetBehavior *Clone() const;
    void Dispose();

    static void Describe(TypeDescription<ComponentSetBehavior> type);

private:
    std::vector<Ref<ComponentBehavior>> members;
};

}
