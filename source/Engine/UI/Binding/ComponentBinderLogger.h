#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

#include <string>
#include <string_view>

namespace Norvex {

// A debugging aid that reports components which are bound or unbound at the wrong time. Add calls of its functions to
// the binder in question.
class ComponentBinderLogger {
public:
    using Binder = AbstractComponentBinder;
    using ErrorLogger = Delegate<void(std::string_view key, const std::string &message)>;

    static void OnRegisterComponentToBind(const Binder &binder, const IBindableComponent &component);
    static void BindComponent(const Binder &binder, const IBindableComponent &component);
    static void UnbindComponent(const Binder &binder, const IBindableComponent &component);
    static void OnUnregisterComponentToBind(const Binder &binder, const IBindableComponent &component);
    static void OnOnDestroy(const Binder &binder);
    // Deletes the records about this binder.
    static void ResetStatics(const Binder &binder);

    // The logger gets the reports instead of LogDirtyError.
    static void SetDirtyErrorLogger(ErrorLogger logger);
    // Writes to the console, and returns the text that was written.
    static std::string LogDirtyError(std::string_view key, std::string_view message);
};

}
