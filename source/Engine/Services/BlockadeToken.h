#pragma once

#include "Engine/Services/BlockadeType.h"
#include "Foundation/Object.h"

#include <string>

namespace Norvex {

// Data about a token, for the debug menu and the log.
struct BlockadeTokenInfo {
    std::string ToString() const;

    std::string Mask;
    // The full name of the owner's class; empty if the token has no owner.
    std::string OwnerType;
    // The owner's name; only objects of the engine layer have one.
    std::string OwnerName;
};

// Blocks flows as long as it is in the blockade service.
class IBlockadeToken {
public:
    virtual ~IBlockadeToken() = default;
    // The object that blocks. Null if it is no Target, or doesn't exist any more.
    virtual const Target *Owner() const = 0;
    // The kinds of flows to block, as bits.
    virtual int Mask() const = 0;
    virtual BlockadeTokenInfo GetInfo() const = 0;
    virtual std::string ToString() const = 0;
};

// A token that knows its owner, and that is removed from the service by its destructor.
class BlockadeToken : public IBlockadeToken {
public:
    // Makes a token without an owner.
    BlockadeToken(std::nullptr_t, int mask) : mask(mask) {}
    template <typename Holder>
    BlockadeToken(const Holder *holder, int mask) : mask(mask) {
        if (holder)
            ownerType = &Type::OfObject(*holder);
        if constexpr (std::is_base_of_v<Target, Holder>)
            owner = holder;
    }
    ~BlockadeToken() override;
    BlockadeToken(const BlockadeToken &) = delete;
    BlockadeToken &operator=(const BlockadeToken &) = delete;

    const Target *Owner() const override { return owner.Get(); }
    int Mask() const override { return mask; }
    BlockadeTokenInfo GetInfo() const override;
    std::string ToString() const override;

    std::string GetOwnerName() const;
    std::string OwnerToString(bool includeType) const;

protected:
    virtual std::string MaskText() const;

private:
    int mask;
    const Type *ownerType = nullptr;
    Ref<const Target> owner;
};

// Returns the names of the bits that are set, as in "Input, Loading"; the number if a bit has no name.
std::string FlagsText(const EnumType &type, int flags);

// A token whose flows are shown by name in the log and the debug menu.
template <Enumeration T>
class TypedBlockadeToken : public BlockadeToken {
public:
    template <typename Holder>
    TypedBlockadeToken(const Holder &holder, T type) : BlockadeToken(holder, int(type)) {}

    T BlockadeType() const { return T(Mask()); }

protected:
    std::string MaskText() const override { return FlagsText(EnumType::Of<T>(), Mask()); }
};

}
