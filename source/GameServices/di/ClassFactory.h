#pragma once

#include "GameServices/di/Instance.h"
#include "GameServices/di/TypeResolver.h"

#include <map>

namespace gs::di {

// Creates objects for one name, whose entry in the settings gives their class. An entry without a class only holds
// settings, and nothing can be created.
class Factory {
public:
    // The "class" in the settings is a name or a boxed `const Type *`. Creates one object at once, so that an
    // unsuitable class fails here.
    Factory(std::string name, Dictionary spec, const TypeResolver &resolver, const Type &interface);

    const Dictionary &Spec() const { return spec; }
    bool HasClass() const { return type != nullptr; }
    void ValidateImplementationPresent() const;
    // Creates an object, and returns it as a pointer to the interface.
    std::shared_ptr<void> Instantiate() const;

private:
    std::string name;
    Dictionary spec;
    const Type *interface;
    const Type *type = nullptr;
};

// The part of ClassFactory<T> that doesn't depend on T.
class ClassFactoryBase {
public:
    // Replaces an entry of the same name.
    void AddFactory(std::string_view name, const Dictionary &spec);
    // Null for an unknown name.
    Dictionary SpecFor(std::string_view name) const;
    bool CanInstantiate(std::string_view name) const;

protected:
    ClassFactoryBase(std::string factoryName, const environment::Environment &env, bool mustHaveImplementations,
                     const Type &interface);
    const Factory &Named(std::string_view name) const;

private:
    void Configure();
    void AddFactoryInternal(std::string_view name, const Dictionary &spec, const TypeResolver &resolver);

    const std::string factoryName;
    const environment::Environment &env;
    const bool mustHaveImplementations;
    const Type &interface;
    std::map<std::string, Factory, std::less<>> factories;
};

// Creates objects of the interface T by name. The class for each name is in the client's start settings, under
// factoryName + "s". A wrong entry throws an APIError.
template <typename T>
class ClassFactory : public ClassFactoryBase {
public:
    ClassFactory(std::string factoryName, const environment::Environment &env, bool mustHaveImplementations = true)
        : ClassFactoryBase(std::move(factoryName), env, mustHaveImplementations, Type::Of<T>()) {}

    std::shared_ptr<T> Instantiate(std::string_view name) const {
        return std::static_pointer_cast<T>(Named(name).Instantiate());
    }
};

}
