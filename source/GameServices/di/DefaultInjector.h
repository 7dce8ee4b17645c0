#pragma once

#include "GameServices/di/Injector.h"
#include "GameServices/di/TypeResolver.h"

namespace gs::di {

// Wires a client from its registry, which names a class for each service. An entry may also name another entry, to
// share its object. A "*" before the class creates a new object at each request.
class DefaultInjector final : public Injector {
public:
    // Shares the registry with the caller instead of copying it.
    explicit DefaultInjector(Dictionary config);
    // Frees the services, youngest first.
    ~DefaultInjector() override;

    using Injector::GetService;
    Instance GetService(std::string_view name) override;
    Instance GetService(const Type &type) { return GetService(GetServiceName(type)); }
    void OverrideService(std::string_view name, const Instance &instance) override;
    static const std::string &GetServiceName(const Type &type) { return type.FullName(); }

    bool ProvidesService(std::string_view name) const { return config.Has(name); }
    template <typename T>
    bool ProvidesService() const {
        return ProvidesService(GetServiceName(Type::Of<T>()));
    }
    // Throws an APIError if a class of the registry does not exist.
    void RunServicesAvailabilityCheck() const;

    // Creates the services whose class is a PriorityService. Skips classes that do not exist.
    void LoadPrioritySingletons() override;
    // Ends the services and forgets them. Their memory is freed only with the injector, since one of them may be the
    // caller.
    void Dispose() override;

    void AddAssembly(std::string_view assemblyPath) { resolver.AddAssembly(assemblyPath); }
    const std::string &PackagePrefix() const { return resolver.NS(); }
    void SetPackagePrefix(std::string prefix) { resolver.SetNS(std::move(prefix)); }

private:
    using Names = std::vector<std::string_view>;
    struct Entry {
        std::string name;
        Instance service;
    };

    std::vector<Instance> Services() const override;
    Instance Obtain(std::string_view name, const Names &inProgress);
    Instance ConstructService(std::string_view name, Names inProgress);
    const Type &ResolveClass(std::string_view name, std::string_view className) const;
    Instance Construct(std::string_view name, std::string_view className, const Names &inProgress);
    bool IsAlias(std::string_view name, std::string_view className) const;
    void DisposeServices();

    const Dictionary config;
    TypeResolver resolver;
    std::vector<Entry> services;
    // All objects that were created or passed in, in that order, even if they are transient, replaced or disposed.
    std::vector<Instance> owned;
    bool disposed = false;
};

}
