#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Shows its object while any of those who have registered with it want that, as a dot on the settings button.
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

// Its object goes with the next touch, wherever that is.
class DisableOnClickAnywhere final : public Component {
public:
    static void Describe(TypeDescription<DisableOnClickAnywhere> type);

private:
    void OnUpdate() override;
};

}
