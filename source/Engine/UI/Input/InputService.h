#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

#include <memory>
#include <vector>

// Inputs of the device that belong to no place on the screen, above all the key for going back. A handler watches one
// of them, and tells only the listener that came last: whatever lies on top.
namespace Norvex {

class IInputListener {
public:
    virtual ~IInputListener() = default;
    virtual void Notify() = 0;
};

class IInputHandler {
public:
    virtual ~IInputHandler() = default;
    // Whether this device has the input at all.
    virtual bool IsValid() const = 0;
    // Whether it may do something now.
    virtual bool CanHandle() = 0;
    virtual void AddListener(IInputListener &listener) = 0;
    virtual void RemoveListener(IInputListener &listener) = 0;
    virtual void Update() = 0;
};

class AbstractInputHandler : public IInputHandler {
public:
    // One that is there already moves to the end.
    void AddListener(IInputListener &listener) override;
    void RemoveListener(IInputListener &listener) override;

    // The most recent one is the last.
    const std::vector<Ref<IInputListener>> &Listeners() const { return listeners; }
    size_t Count() const { return listeners.size(); }

private:
    std::vector<Ref<IInputListener>> listeners;
};

// A listener comes to the first handler of this class or one derived from it, or leaves it.
struct InputNotificationEvent : GameEvent<InputNotificationEvent> {
    enum class ListenerOperation : int32_t { Add, Remove };

    // Does nothing once the bus has gone.
    static void Send(const Type &handlerType, IInputListener &listener, ListenerOperation operation);

    const Type *HandlerType = nullptr;
    IInputListener *Listener = nullptr;
    ListenerOperation Operation = ListenerOperation::Add;
};

// Listens as long as it is enabled, and makes the calls that designers have wired to it.
class InputListenerComponent : public Component, public IInputListener {
public:
    void Notify() override { onInput.Invoke(); }

    static void Describe(TypeDescription<InputListenerComponent> type);

protected:
    virtual const Type &HandlerType() const = 0;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    EventList onInput;
};

template <std::derived_from<IInputHandler> THandler>
class AbstractInputListener : public InputListenerComponent {
public:
    static void Describe(TypeDescription<AbstractInputListener> type) { type.template Base<InputListenerComponent>(); }

protected:
    const Type &HandlerType() const override { return Type::Of<THandler>(); }
};

// Nobody calls it: listeners reach it over the bus.
class IInputService {
public:
    virtual ~IInputService() = default;
};

// After all updates: whatever lies over the game may take an input before.
class InputService final : public Target, public IInputService, public ILateUpdateReceiver {
public:
    struct Config {
        std::vector<std::shared_ptr<IInputHandler>> handlers;
    };

    InputService(EventService &eventService, AsyncService &asyncService, const Config &config);

    static void Describe(TypeDescription<InputService> type);

private:
    void OnLateUpdate() override;
    void OnInputNotification(InputNotificationEvent &event);

    const std::vector<std::shared_ptr<IInputHandler>> handlers;
};

class InputServiceInstaller final : public AbstractServiceInstaller<IInputService, InputService> {
public:
    static void Describe(TypeDescription<InputServiceInstaller> type);

protected:
    void BindService() override;
    void SetConfigurationObject() override;

private:
    std::vector<const Type *> handlerTypes;
};

}
