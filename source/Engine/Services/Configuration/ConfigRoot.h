#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/Types.h"

#include <memory>
#include <optional>

namespace Norvex {

// Fills its own fields from a value of the configuration or of the state.
class IFromObject {
public:
    virtual ~IFromObject() = default;
    virtual void FromObject(const Value &value) = 0;
};

// Marks a root with the top-level key that it is read from.
struct ConfigRootAttribute {
    std::string Key;
};

// The live configuration under one top-level key, as typed fields:
//
//     class ClubsConfig : public AbstractConfigRoot {
//     public:
//         int32_t maxMembers = 50;
//         void FromObject(const Value &value) override { ConfigReader(value).Read("maxMembers", maxMembers); }
//         static void Describe(TypeDescription<ClubsConfig> type) { type.Mark(ConfigRootAttribute{"clubs"}); }
//     };
//     DESCRIBED_TYPE(ClubsConfig, "Tarrowby.ClubsConfig")
//
// The one object of a root is read again at every change, so whoever has it sees the new values. What the configuration
// no longer names keeps its last value.
class AbstractConfigRoot : public IFromObject {
public:
    // Throws with the reason where no player could get on with these values. Whoever makes a change asks before it goes
    // out. The running game doesn't: it would lose the root's other settings, too.
    virtual void Check() const {}

    // None for a class without the attribute.
    static std::optional<std::string> GetDefaultKey(const Type &type);
};

// The root as it is now, which later changes of the configuration leave alone; what it holds by pointer is shared. It
// must be asked for by its own class, else this is a CastError.
template <std::derived_from<AbstractConfigRoot> Root>
std::shared_ptr<Root> ShallowCopy(const Root &root) {
    if (typeid(root) != typeid(Root))
        throw CastError(Type::OfObject(root).FullName() + " cannot be copied as " + Type::Of<Root>().FullName());
    return std::make_shared<Root>(root);
}

}
