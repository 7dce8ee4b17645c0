#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows its object, such as a dot on the settings button, while any of the registered predicates is true.
class ConditionalVisibilityController : public Component {
public:
    using Predicate = Delegate<bool()>;

    void Register(const Predicate &predicate);
    void Remove(const Predicate &predicate) { std::erase(predicates, predicate); }
    virtual bool ShouldShow() const;
    void RefreshState() { Host()->SetActive(ShouldShow()); }

    static void Describe(TypeDescription<ConditionalVisibilityController> type);

private:
    std::vector<Predicate> predicates;
};

// Hides its object at the next touch, wherever that is.
class DisableOnClickAnywhere final : public Component {
public:
    static void Describe(TypeDescription<DisableOnClickAnywhere> type);

private:
    void OnUpdate() override;
};

}
