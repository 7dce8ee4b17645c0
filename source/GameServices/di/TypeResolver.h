#pragma once

#include "Foundation/Types.h"

#include <source_location>
#include <string>
#include <vector>

namespace gs::environment {
class Environment;
}

namespace gs::di {

// Finds the classes that a descriptor names, among the described classes of certain modules. A module goes by the name
// of its directory, this library by its own; what follows a comma, such as a version, does not count.
class TypeResolver {
public:
    // With the descriptor's "assemblyPaths" and "package".
    explicit TypeResolver(const environment::Environment &env);
    explicit TypeResolver(const std::vector<std::string> &additionalAssemblyPaths, std::string ns = {});
    static TypeResolver Create(const std::vector<std::string> &additionalAssemblyPaths, std::string ns = {}) {
        return TypeResolver(additionalAssemblyPaths, std::move(ns));
    }

    // At the end of the list, also one that is in it already.
    void AddAssembly(std::string_view assemblyPath);
    // The module that the class belongs to.
    void AddAssembly(const Type &type) { AddAssembly(AssemblyOf(type)); }
    const std::vector<std::string> &AssemblyPaths() const { return assemblyPaths; }
    // As messages show them.
    std::string AssemblyPathsText() const;

    // Stands before the names that begin with a dot.
    const std::string &NS() const { return ns; }
    void SetNS(std::string prefix) { ns = std::move(prefix); }
    std::string QualifyClassName(std::string_view className) const;

    const Type *TryResolve(std::string_view name) const;
    // An unknown class is an APIError.
    const Type &Resolve(std::string_view name) const;

    static std::vector<std::string> AssemblyPathsIn(const Dictionary &descriptor);
    static std::string_view AssemblyOf(const Type &type);
    static std::string_view AssemblyOf(const std::source_location &place);

private:
    std::vector<std::string> assemblyPaths;
    std::string ns;
};

}
