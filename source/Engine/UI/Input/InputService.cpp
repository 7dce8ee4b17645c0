/*
 * Connects listeners to the handlers that poll device inputs. A listener component announces
 * itself on the event bus when it is enabled or disabled, and InputService passes it to the first
 * handler of a matching type. On each late update the service lets every handler check its input.
 * The installer creates the handlers beforehand, and their list stays fixed for as long as the
 * service lives.
 */
#include "Engine/UI/Input/InputService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Norvex {

using ListenerOperation = InputNotificationEvent::ListenerOperation;

void AbstractInputHandler::AddListener(IInputListener &listener) {
    // Keeps a listener from being in the list twice: after A, B and A again, the list is B, A.
    RemoveListener(listener);
    listeners.emplace_back(&listener);
}

void AbstractInputHandler::RemoveListener(IInputListener &listener) {
    // Entries whose listener no longer exists are dropped on this occasion too, so each call to
    // add or remove also tidies the list.
    std::erase_if(listeners,
                  [&](const Ref<IInputListener> &present) { return !present || present.Get() == &listener; });
}

void InputNotificationEvent::Send(const Type &handlerType, IInputListener &listener, ListenerOperation operation) {
    InputNotificationEvent event;
    event.HandlerType = &handlerType;
    event.Listener = &listener;
    event.Operation = operation;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void InputListenerComponent::OnEnabled() { InputNotificationEvent::Send(HandlerType(), *this, ListenerOperation::Add); }

void InputListenerComponent::OnDisabled() {
    InputNotificationEvent::Send(HandlerType(), *this, ListenerOperation::Remove);
}

void InputListenerComponent::Describe(TypeDescription<InputListenerComponent> type) {
    type.Base<Component>().Fields<&InputListenerComponent::onInput>();
}

InputService::InputService(EventService &eventService, AsyncService &asyncService, const Config &config)
    : handlers(config.handlers) {
    // Without handlers there is nothing to poll and nobody to give a listener to, so the service
    // doesn't subscribe at all.
    if (handlers.empty())
        return;
    eventService.AddEventHandler<InputNotificationEvent>(this, &InputService::OnInputNotification);
    asyncService.AddUpdateReceiver(*this);
}

void InputService::OnLateUpdate() {
    for (const auto &handler : handlers)
        handler->Update();
}

void InputService::OnInputNotification(InputNotificationEvent &event) {
    if (!event.HandlerType || !event.Listener)
        return;
    // If several handlers match, their order decides. The list never changes, so a Remove reaches
    // the same handler as the Add before it.
    const auto handler = std::ranges::find_if(
        handlers, [&](const auto &candidate) { return Type::OfObject(*candidate).DerivesFrom(*event.HandlerType); });
    // A normal case: the installer leaves out handlers whose input the device lacks, and their
    // listeners are then ignored.
    if (handler == handlers.end())
        return;
    if (event.Operation == ListenerOperation::Add)
        (*handler)->AddListener(*event.Listener);
    else if (event.Operation == ListenerOperation::Remove)
        (*handler)->RemoveListener(*event.Listener);
}

void InputService::Describe(TypeDescription<InputService> type) {
    type.Interface<IInputService>().Constructor<EventService &, AsyncService &, const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(InputService, "Norvex.InputService")

void InputServiceInstaller::BindService() {
    // Must be set before the base class binds. IInputService has no functions, so nobody needs to
    // ask for it, and the service has to exist without that to hear the listeners' events.
    bindServiceNonLazy = true;
    AbstractServiceInstaller::BindService();
}

void InputServiceInstaller::SetConfigurationObject() {
    const auto config = std::make_shared<InputService::Config>();
    // Skips empty types, types that yield no handler, and handlers that are not valid on this
    // device. The others keep the order of handlerTypes, which matters when a listener's type fits
    // more than one.
    for (const Type *const type : handlerTypes)
        if (auto handler = type ? type->Create<IInputHandler>() : nullptr; handler && handler->IsValid())
            config->handlers.push_back(std::move(handler));
    Services().SetServiceConfigurationObject<IInputService>(config);
}

void InputServiceInstaller::Describe(TypeDescription<InputServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IInputService, InputService>>().Fields<&InputServiceInstaller::handlerTypes>();
}
DESCRIBED_TYPE(InputServiceInstaller, "Norvex.InputServiceInstaller")

}
