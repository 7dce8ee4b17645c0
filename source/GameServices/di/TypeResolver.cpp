/*
 * Turns a class name into a described Type, but only if the class belongs to a module on the
 * resolver's list. The constructors fill that list through AddAssembly, and TryResolve looks the
 * name up among all types, then compares the found type's module with the list. Both AssemblyOf
 * overloads name modules in the same way as the list does, so their results can be passed to
 * AddAssembly.
 */
#include "GameServices/di/TypeResolver.h"

#include "Foundation/Text.h"
#include "GameServices/KelvaneBuildInfo.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"

#include <algorithm>

namespace gs::di {

namespace {

using Library = Kelvane::RuZoz::KelvaneBuildInfo;

// The modules that are always searched: the program, this library with its parts, and the game.
constexpr std::string_view usualAssemblies[] = {"Application", "GS-adapter", "GS-Plugins", "GS-json",
                                                Library::Name, "Engine",     "Game"};

std::string_view AssemblyOfDirectory(std::string_view directory) {
    return directory == "GameServices" ? Library::Name : directory;
}

}

TypeResolver::TypeResolver(const environment::Environment &env)
    : TypeResolver(AssemblyPathsIn(env.StartupInfo()), data::Data::Opt<std::string>(env.StartupInfo(), "package", "")) {
}

// The usual modules come after the given ones. As AddAssembly moves duplicates, a given "Engine"
// ends up in its usual place near the end.
TypeResolver::TypeResolver(const std::vector<std::string> &additionalAssemblyPaths, std::string ns)
    : ns(std::move(ns)) {
    for (const std::string &path : additionalAssemblyPaths)
        AddAssembly(path);
    for (const std::string_view path : usualAssemblies)
        AddAssembly(path);
    // TryResolve cuts this entry at the comma, so it matches the same module as the bare name
    // does.
    AddAssembly(Format("{0}, Version={1}", Library::Name, Library::Version));
}

void TypeResolver::AddAssembly(std::string_view assemblyPath) {
    // The AssemblyOf for a source place returns an empty name when it finds no module, and such a
    // name must not enter the list.
    if (assemblyPath.empty())
        return;
    // Copied before the erase, because the view may point into an element of assemblyPaths itself.
    std::string path(assemblyPath);
    std::erase(assemblyPaths, path);
    assemblyPaths.push_back(std::move(path));
}

std::string TypeResolver::AssemblyPathsText() const { return Join(" **/** ", assemblyPaths); }

// The dot stays in the name: with the prefix "my.game", ".Shop" becomes "my.game.Shop". The prefix
// should therefore not end with a dot.
std::string TypeResolver::QualifyClassName(std::string_view className) const {
    return (className.starts_with('.') ? ns : "") + std::string(className);
}

const Type *TypeResolver::TryResolve(std::string_view name) const {
    // No two modules have a class of the same name, so the first hit is the only one.
    const Type *type = Type::Find(QualifyClassName(name));
    // Dereferences type, so it may only run after the null check in the return statement.
    const auto holdsIt = [&](std::string_view path) { return path.substr(0, path.find(',')) == AssemblyOf(*type); };
    return type && std::ranges::any_of(assemblyPaths, holdsIt) ? type : nullptr;
}

const Type &TypeResolver::Resolve(std::string_view name) const {
    if (const Type *type = TryResolve(name))
        return *type;
    throw APIError("Unable to locate type {0} in assembly path {1}", QualifyClassName(name), AssemblyPathsText());
}

// Entries that are not text are skipped, and a missing list gives no paths.
std::vector<std::string> TypeResolver::AssemblyPathsIn(const Dictionary &descriptor) {
    std::vector<std::string> paths;
    if (const List given = data::Data::Opt<List>(descriptor, "assemblyPaths", nullptr)) {
        for (const Value &path : given) {
            if (path.IsText())
                paths.emplace_back(path.AsText());
        }
    }
    return paths;
}

std::string_view TypeResolver::AssemblyOf(const Type &type) { return AssemblyOfDirectory(type.Module()); }

std::string_view TypeResolver::AssemblyOf(const std::source_location &place) {
    const std::string_view file = place.file_name();
    for (const std::string_view root : {"source/", "tests/"}) {
        // The last match counts, as the folders above the checkout may have the same name.
        // "/w/source/Engine/a/B.cpp" leaves "Engine/a/B.cpp" and so gives "Engine".
        if (const size_t at = file.rfind(root); at != std::string_view::npos) {
            const std::string_view below = file.substr(at + root.size());
            return AssemblyOfDirectory(below.substr(0, below.find('/')));
        }
    }
    return {};
}

}
