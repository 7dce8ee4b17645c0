#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <vector>

namespace Hostside {
class Button;
class Image;
class RectTransform;
class SpriteRenderer;
}

// Assets through which objects find each other that must not know each other: one side writes to the asset, the other
// reads it or listens. What they hold is run-time state.
namespace Norvex {

class AnimatorViewParameter;

// The one live object of its kind, as the last binder has set it.
template <typename T>
class Binding : public DataAsset {
public:
    T *Value() const { return value.Get(); }
    void Bind(T *newValue) { value = newValue; }
    // Changes nothing when another one has taken its place.
    void UnBind(T *oldValue) {
        if (value == oldValue)
            value = nullptr;
    }
    static void Describe(TypeDescription<Binding> type) { type.template Base<DataAsset>(); }

private:
    Ref<T> value;
};

// Puts an object of its template into a binding for as long as it lives.
template <typename T>
class BinderComponent : public Component {
public:
    static void Describe(TypeDescription<BinderComponent> type) {
        type.template Base<Component>()
            .template Field<&BinderComponent::value>("value")
            .template Field<&BinderComponent::binding>("binding");
    }

protected:
    void OnCreated() override {
        if (binding)
            binding->Bind(value.Get());
    }
    void OnDestroyed() override {
        if (binding)
            binding->UnBind(value.Get());
    }

private:
    Ref<T> value;
    Ref<Binding<T>> binding;
};

using ButtonBinding = Binding<Button>;
using ButtonBinder = BinderComponent<Button>;
using ImageBinding = Binding<Image>;
using ImageBinder = BinderComponent<Image>;
using RectTransformBinding = Binding<RectTransform>;
using RectTransformBinder = BinderComponent<RectTransform>;
using SpriteRendererBinding = Binding<SpriteRenderer>;
using SpriteRendererBinder = BinderComponent<SpriteRenderer>;
using TransformBinding = Binding<Transform>;
using TransformBinder = BinderComponent<Transform>;

// All live objects of a kind, in the order in which they came.
class ComponentSetBinding final : public DataAsset {
public:
    void Bind(Component *component);
    void UnBind(Component *component);
    void Clear() { members.clear(); }
    std::vector<Component *> Members() const;
    template <typename T>
    std::vector<T *> Members() const {
        std::vector<T *> found;
        for (Component *member : Members()) {
            if (T *fitting = dynamic_cast<T *>(member))
                found.push_back(fitting);
        }
        return found;
    }
    static void Describe(TypeDescription<ComponentSetBinding> type);

private:
    std::vector<Ref<Component>> members;
};

// An event that has no owner: whoever knows the asset raises it or listens.
template <typename T>
class EventBinding : public DataAsset {
public:
    using Handler = Delegate<void(T)>;

    // A one-shot handler hears of the next time only.
    Connection Subscribe(Handler onRaised, bool oneShot = false) {
        if (!oneShot)
            return raised.Add(std::move(onRaised));
        const auto connection = std::make_shared<Connection>();
        *connection = raised.Add([this, connection, onRaised = std::move(onRaised)](T argument) {
            const Handler handler = onRaised;
            raised.Remove(*connection);
            handler(argument);
        });
        return *connection;
    }
    void Unsubscribe(Connection connection) { raised.Remove(connection); }
    // The newest handler first.
    void Raise(T argument) { raised.RaiseNewestFirst(argument); }

    static void Describe(TypeDescription<EventBinding> type) { type.template Base<DataAsset>(); }

private:
    Signal<EventBinding, T> raised;
};

using BoolEventBinding = EventBinding<bool>;
using ValueEventBinding = EventBinding<const Value &>;

// Carries animation parameters to the views that listen.
class AnimatorViewParameterEventBinding final : public EventBinding<const AnimatorViewParameter *> {
public:
    // Those that are meant to come here.
    std::vector<Ref<AnimatorViewParameter>> parameters;
    static void Describe(TypeDescription<AnimatorViewParameterEventBinding> type);
};

}
