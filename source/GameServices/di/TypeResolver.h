#pragma once

#include "Foundation/Types.h"

#include <source_location>
#include <string>
#include <vector>

namespace gs::environment {
class Environment;
}

namespace gs::di {

// Finds the described classes of certain modules by their names. A module goes by the name of its directory, but
// GameServices by KelvaneBuildInfo::Name. Anything after a comma in a module's name, such as a version, is ignored.
class TypeResolver {
public:
    // Also searches the modules under "assemblyPaths" in the client's descriptor. Its "package" is the prefix for class
    // names that begin with a dot.
    explicit TypeResolver(const environment::Environment &env);
    explicit TypeResolver(const std::vector<std::string> &additionalAssemblyPaths, std::string ns = {});
    static TypeResolver Create(const std::vector<std::string> &additionalAssemblyPaths, std::string ns = {}) {
        return TypeResolver(additionalAssemblyPaths, std::move(ns));
    }

    // Adds the module at the end of the list, or moves it there.
    void AddAssembly(std::string_view assemblyPath);
    void AddAssembly(const Type &type) { AddAssembly(AssemblyOf(type)); }
    const std::vector<std::string> &AssemblyPaths() const { return assemblyPaths; }
    // The paths as one text, for messages.
    std::string AssemblyPathsText() const;

    // The prefix that is put before names that begin with a dot.
    const std::string &NS() const { return ns; }
    void SetNS(std::string prefix) { ns = std::move(prefix); }
    std::string QualifyClassName(std::string_view className) const;

    const Type *TryResolve(std::string_view name) const;
    // Throws an APIError for an unknown class.
    const Type &Resolve(std::string_view name) const;

    static std::vector<std::string> AssemblyPathsIn(const Dictionary &descriptor);
    static std::string_view AssemblyOf(const Type &type);
    static std::string_view AssemblyOf(const std::source_location &place);

private:
    std::vector<std::string> assemblyPaths;
    std::string ns;
};

}
