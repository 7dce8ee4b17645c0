#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/Types.h"

#include <memory>
#include <optional>

namespace Norvex {

// Sets its own fields from a value of the configuration or of the player's state.
class IFromObject {
public:
    virtual ~IFromObject() = default;
    virtual void FromObject(const Value &value) = 0;
};

// Marks a root class with the top-level key that it is read from.
struct ConfigRootAttribute {
    std::string Key;
};

// The part of the live configuration under one top-level key, as typed fields:
//
//     class ClubsConfig : public AbstractConfigRoot {
//     public:
//         int32_t maxMembers = 50;
//         void FromObject(const Value &value) override { ConfigReader(value).Read("maxMembers", maxMembers); }
//         static void Describe(TypeDescription<ClubsConfig> type) { type.Mark(ConfigRootAttribute{"clubs"}); }
//     };
//     DESCRIBED_TYPE(ClubsConfig, "Tarrowby.ClubsConfig")
//
// Each root has a single object, which is read again at every change, so code that keeps it sees the new values. Fields
// that the configuration no longer names keep their last values.
class AbstractConfigRoot : public IFromObject {
public:
    // Throws, with the reason, if the game would be unplayable with these values. Tools call it before a change is
    // published. The running game doesn't, since it would lose the root's other settings, too.
    virtual void Check() const {}

    // Returns the key from the type's ConfigRootAttribute, or null if the type has none.
    static std::optional<std::string> GetDefaultKey(const Type &type);
};

// Returns a copy that doesn't follow later changes of the configuration; objects behind pointers are shared. Throws a
// CastError if Root isn't the exact class.
template <std::derived_from<AbstractConfigRoot> Root>
std::shared_ptr<Root> ShallowCopy(const Root &root) {
    if (typeid(root) != typeid(Root))
        throw CastError(Type::OfObject(root).FullName() + " cannot be copied as " + Type::Of<Root>().FullName());
    return std::make_shared<Root>(root);
}

}
