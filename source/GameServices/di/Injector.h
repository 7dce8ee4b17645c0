#pragma once

#include "Foundation/Signal.h"
#include "GameServices/di/Instance.h"

#include <vector>

namespace gs::di {

struct ServiceCreatedEventArgs {
    // The name under which the service was requested.
    std::string ServiceName;
};

// Holds the services of one client, and makes each when it is first asked for. A service may take the injector as a
// parameter.
class Injector {
public:
    virtual ~Injector() = default;

    // Throws an APIError if the service can't be created.
    virtual Instance GetService(std::string_view name) = 0;
    template <typename T>
    T &GetService() {
        return *static_cast<T *>(Get(Type::Of<T>()));
    }

    virtual void OverrideService(std::string_view name, const Instance &instance) = 0;
    template <typename T>
    void InitService(const std::shared_ptr<T> &instance) {
        OverrideService(Type::Of<T>().FullName(), instance);
    }

    // Returns the existing services that are a T, each once, oldest first.
    template <typename T>
    std::vector<T *> IterateServices() const {
        std::vector<T *> found;
        for (const Instance &service : Services()) {
            if (const std::shared_ptr<T> cast = service.As<T>())
                found.push_back(cast.get());
        }
        return found;
    }

    virtual void LoadPrioritySingletons() = 0;
    virtual void Dispose() = 0;

    Signal<Injector, const ServiceCreatedEventArgs &> OnServiceCreated;

protected:
    virtual std::vector<Instance> Services() const = 0;
    void RaiseServiceCreated(const ServiceCreatedEventArgs &args) { OnServiceCreated.Raise(args); }

private:
    void *Get(const Type &type);
};

}
