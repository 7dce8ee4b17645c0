#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

#include <memory>
#include <vector>

// Inputs of the device that don't belong to a position on the screen, above all the back button. Each handler checks
// one input, and notifies only the listener that was added last, which belongs to the topmost screen.
namespace Norvex {

class IInputListener {
public:
    virtual ~IInputListener() = default;
    virtual void Notify() = 0;
};

class IInputHandler {
public:
    virtual ~IInputHandler() = default;
    // Whether this device has the input that the handler checks.
    virtual bool IsValid() const = 0;
    // False while the handler ignores its input.
    virtual bool CanHandle() = 0;
    virtual void AddListener(IInputListener &listener) = 0;
    virtual void RemoveListener(IInputListener &listener) = 0;
    virtual void Update() = 0;
};

class AbstractInputHandler : public IInputHandler {
public:
    // Adds the listener at the end, or moves it there.
    void AddListener(IInputListener &listener) override;
    void RemoveListener(IInputListener &listener) override;

    // The listeners; the newest is the last.
    const std::vector<Ref<IInputListener>> &Listeners() const { return listeners; }
    size_t Count() const { return listeners.size(); }

private:
    std::vector<Ref<IInputListener>> listeners;
};

// Adds a listener to the first handler whose class is HandlerType or a subclass, or removes it from there.
struct InputNotificationEvent : GameEvent<InputNotificationEvent> {
    enum class ListenerOperation : int32_t { Add, Remove };

    // Sends the event, unless the event bus has ended.
    static void Send(const Type &handlerType, IInputListener &listener, ListenerOperation operation);

    const Type *HandlerType = nullptr;
    IInputListener *Listener = nullptr;
    ListenerOperation Operation = ListenerOperation::Add;
};

// When its input comes, makes the calls that designers have wired to it. Listens only while it is enabled.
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

// Has no functions, since listeners are added through events on the bus.
class IInputService {
public:
    virtual ~IInputService() = default;
};

// Runs after all updates, so that tools above the game can use an input first.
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
