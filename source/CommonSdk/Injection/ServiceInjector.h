#pragma once

// How a client library is put together:
//
//     class ClubsInjector : public ConfigurableServiceInjector<IClubs, ClubsSettings> {
//     public:
//         explicit ClubsInjector(std::shared_ptr<ClubsSettings> settings) : ConfigurableServiceInjector(settings) {
//             service = [this] { return std::make_shared<Clubs>(ServiceSettings().Value(), HttpService().Value()); };
//         }
//     };
//
//     void Clubs::Init(std::shared_ptr<ClubsSettings> settings) {
//         ScopedService::InitService<IClubs>([&](const ScopePtr &scope) {
//             scope->GetInjector<IServiceInjector<IClubs>>([&] { return std::make_shared<ClubsInjector>(settings); });
//         });
//     }
//     std::shared_ptr<IClubs> Clubs::Service() { return ScopedService::GetService<IClubs>(); }

#include "CommonSdk/Injection/CommonInjector.h"

namespace Kelvane::CommonSdk {

// The injector of a client library. T is the interface of the library's service.
template <typename T>
class IServiceInjector : public ICommonInjector {
public:
    virtual const Holder<T> &Service() const = 0;
};

// The injector of a client library that has settings of its own. S is the class of these settings.
template <typename T, typename S>
class IConfigurableServiceInjector : public virtual IServiceInjector<T> {
public:
    virtual const Holder<S> &ServiceSettings() const = 0;
    // The old name, for older callers.
    const Holder<S> &ServiceConfig() const { return ServiceSettings(); }
};

namespace Detail {
// Returns the injectors, followed by `common`, or by the current scope's common injector if `common` is null.
AbstractInjector::InjectorList WithCommon(AbstractInjector::InjectorList injectors,
                                          const std::shared_ptr<ICommonInjector> &common);
void WarnOfMissingSettings(const Type &injector);
}

template <typename T>
class ServiceInjector : public AbstractInjector, public virtual IServiceInjector<T> {
public:
    const CommonHolders &Holders() const override { return holders; }
    const Holder<T> &Service() const override { return service; }

    // Disposes of the service if it has been made and is an IDisposable.
    void Dispose() override {
        if (!service.IsValueCreated())
            return;
        if (auto *disposable = dynamic_cast<IDisposable *>(service.Value().get()))
            disposable->Dispose();
    }

protected:
    explicit ServiceInjector(const std::shared_ptr<ICommonInjector> &commonInjector = nullptr,
                             InjectorList injectors = {})
        : AbstractInjector(Detail::WithCommon(std::move(injectors), commonInjector)),
          holders((commonInjector ? commonInjector : CommonInjector::Create())->Holders()) {}

    // The derived class sets the service in its constructor, and may replace the common holders by its own.
    CommonHolders holders;
    Holder<T> service;
};

// The injector of a client library with settings of its own. If these have a function SetCommonSettings, as
// ServiceSettings does, they are given the common settings.
template <typename T, typename S>
class ConfigurableServiceInjector : public ServiceInjector<T>, public IConfigurableServiceInjector<T, S> {
public:
    const Holder<S> &ServiceSettings() const override { return serviceSettings; }

protected:
    explicit ConfigurableServiceInjector(std::shared_ptr<S> settings,
                                         const std::shared_ptr<ICommonInjector> &commonInjector = nullptr,
                                         AbstractInjector::InjectorList injectors = {})
        : ServiceInjector<T>(commonInjector, std::move(injectors)), serviceSettings([settings] { return settings; }) {}

    void InternalInit() override {
        const std::shared_ptr<S> &settings = serviceSettings.Value();
        if (!settings)
            Detail::WarnOfMissingSettings(Type::OfObject(*this));
        else if constexpr (requires { settings->SetCommonSettings(this->CommonSettings().Value()); })
            settings->SetCommonSettings(this->CommonSettings().Value());
        ServiceInjector<T>::InternalInit();
    }

private:
    const Holder<S> serviceSettings;
};

}
