#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

#include <string>
#include <string_view>

namespace Norvex {

// For the hunt after a component that is bound or unbound at the wrong time: a binder under suspicion tells this what
// it does, and what doesn't add up is reported.
class ComponentBinderLogger {
public:
    using Binder = AbstractComponentBinder;
    using ErrorLogger = Delegate<void(std::string_view key, const std::string &message)>;

    static void OnRegisterComponentToBind(const Binder &binder, const IBindableComponent &component);
    static void BindComponent(const Binder &binder, const IBindableComponent &component);
    static void UnbindComponent(const Binder &binder, const IBindableComponent &component);
    static void OnUnregisterComponentToBind(const Binder &binder, const IBindableComponent &component);
    static void OnOnDestroy(const Binder &binder);
    // Forgets what the binder has told.
    static void ResetStatics(const Binder &binder);

    // Gets the reports in place of LogDirtyError.
    static void SetDirtyErrorLogger(ErrorLogger logger);
    // To the console. Gives the text that it has written.
    static std::string LogDirtyError(std::string_view key, std::string_view message);
};

}
