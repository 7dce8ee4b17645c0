#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Hostside {
class Button;
class Image;
class RectTransform;
class SpriteRenderer;
}

// Assets that connect objects which don't know each other: one side writes to the asset, the other reads it or listens.
// Their values exist only at run time.
namespace Norvex {

class AnimatorViewParameter;

// Holds one live object, which others find through this asset.
template <typename T>
class Binding : public DataAsset {
public:
    T *Value() const { return value.Get(); }
    void Bind(T *newValue) { value = newValue; }
    // Does nothing if another object has been bound since.
    void UnBind(T *oldValue) {
        if (value == oldValue)
            value = nullptr;
    }
    static void Describe(TypeDescription<Binding> type) { type.template Base<DataAsset>(); }

private:
    Ref<T> value;
};

// Puts `value` into a binding for as long as this component exists.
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
namespace Bindings {
using RectTransformBinding = Binding<RectTransform>;
}
using RectTransformBinder = BinderComponent<RectTransform>;
using SpriteRendererBinding = Binding<SpriteRenderer>;
using SpriteRendererBinder = BinderComponent<SpriteRenderer>;
using TransformBinding = Binding<Transform>;
using TransformBinder = BinderComponent<Transform>;

// A value that any code may set.
template <typename T>
class ValueBinding : public DataAsset {
public:
    const T &Value() const { return value; }
    void SetValue(T newValue) { value = std::move(newValue); }
    static void Describe(TypeDescription<ValueBinding> type) { type.template Base<DataAsset>(); }

private:
    T value{};
};
using RectTransformBinding = ValueBinding<Ref<RectTransform>>;

// All live objects of a kind, in the order in which they were bound.
template <typename T>
class SetBinding : public DataAsset {
public:
    void Bind(T *member) {
        if (member && std::find(members.begin(), members.end(), member) == members.end())
            members.push_back(member);
    }
    void UnBind(T *member) {
        std::erase_if(members, [member](const Ref<T> &each) { return !each || each == member; });
    }
    void Clear() { members.clear(); }
    // Returns all members, or only those of one class.
    template <typename Wanted = T>
    std::vector<Wanted *> Members() const {
        std::vector<Wanted *> found;
        for (const Ref<T> &member : members) {
            if (auto *fitting = dynamic_cast<Wanted *>(member.Get()))
                found.push_back(fitting);
        }
        return found;
    }
    static void Describe(TypeDescription<SetBinding> type) { type.template Base<DataAsset>(); }

private:
    std::vector<Ref<T>> members;
};
using ComponentSetBinding = SetBinding<Component>;

// An event without an owner: any code that has the asset can raise it or listen.
template <typename T>
class EventBinding : public DataAsset {
public:
    using Handler = Delegate<void(T)>;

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
    void Raise(T argument) { raised.RaiseNewestFirst(argument); }

    static void Describe(TypeDescription<EventBinding> type) { type.template Base<DataAsset>(); }

private:
    Signal<EventBinding, T> raised;
};

using BoolEventBinding = EventBinding<bool>;
using ValueEventBinding = EventBinding<const Value &>;

// Passes animation parameters to the views that listen.
class AnimatorViewParameterEventBinding final : public EventBinding<const AnimatorViewParameter *> {
public:
    // The parameters that are meant to be raised, as a note for designers. The code ignores this list.
    std::vector<Ref<AnimatorViewParameter>> parameters;
    static void Describe(TypeDescription<AnimatorViewParameterEventBinding> type);
};

}
