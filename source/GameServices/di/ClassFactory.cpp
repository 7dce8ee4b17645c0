#include "GameServices/di/ClassFactory.h"

#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"

namespace gs::di {

Factory::Factory(std::string name, Dictionary spec, const TypeResolver &resolver, const Type &interface)
    : name(std::move(name)), spec(std::move(spec)), interface(&interface) {
    const auto named = data::Data::Opt<Value>(this->spec, "class", nullptr);
    if (named.IsText())
        type = &resolver.Resolve(named.AsText());
    else if (const Type *const *given = named.Unbox<const Type *>())
        type = *given;
    if (type)
        Instantiate();
}

void Factory::ValidateImplementationPresent() const {
    if (!type)
        throw APIError("Spec for '{0}' missing class attribute", name);
}

std::shared_ptr<void> Factory::Instantiate() const {
    ValidateImplementationPresent();
    Instance made;
    try {
        made = {type->Create(), *type};
    } catch (...) {
        throw APIError("Unable to instantiate SyncOp {0}", type->FullName(), std::current_exception());
    }
    if (std::shared_ptr<void> cast = made.As(*interface))
        return cast;
    throw APIError("Class {0} must implement interface {1}", type->FullName(), interface->FullName());
}

ClassFactoryBase::ClassFactoryBase(std::string factoryName, const environment::Environment &env,
                                   bool mustHaveImplementations, const Type &interface)
    : factoryName(std::move(factoryName)), env(env), mustHaveImplementations(mustHaveImplementations),
      interface(interface) {
    if (this->factoryName.empty())
        throw ArgumentMissingError("name");
    Configure();
}

void ClassFactoryBase::Configure() {
    const auto specs = data::Data::Opt<Dictionary>(env.StartupInfo(), factoryName + "s", nullptr);
    if (!specs)
        return;
    const TypeResolver resolver(env);
    for (const auto &[name, spec] : specs) {
        if (!spec.IsDictionary())
            throw APIError("Invalid spec for {0} named '{1}'", factoryName, name);
        AddFactoryInternal(name, spec.AsDictionary(), resolver);
    }
}

void ClassFactoryBase::AddFactory(std::string_view name, const Dictionary &spec) {
    AddFactoryInternal(name, spec, TypeResolver(env));
}

void ClassFactoryBase::AddFactoryInternal(std::string_view name, const Dictionary &spec, const TypeResolver &resolver) {
    Factory factory(std::string(name), spec, resolver, interface);
    if (mustHaveImplementations)
        factory.ValidateImplementationPresent();
    factories.insert_or_assign(std::string(name), std::move(factory));
}

Dictionary ClassFactoryBase::SpecFor(std::string_view name) const {
    const auto found = factories.find(name);
    return found == factories.end() ? nullptr : found->second.Spec();
}

bool ClassFactoryBase::CanInstantiate(std::string_view name) const {
    const auto found = factories.find(name);
    return found != factories.end() && found->second.HasClass();
}

const Factory &ClassFactoryBase::Named(std::string_view name) const {
    const auto found = factories.find(name);
    if (found == factories.end())
        throw APIError("{0} named '{1}' not found", factoryName, name);
    return found->second;
}

}
