#pragma once

#include "Engine/Services/BlockadeType.h"
#include "Foundation/Object.h"

#include <string>

namespace Norvex {

// What the debug menu and the log tell of a token.
struct BlockadeTokenInfo {
    std::string ToString() const;

    std::string Mask;
    // The full name of its class; empty where the token has no owner.
    std::string OwnerType;
    // Only objects of the engine layer have one.
    std::string OwnerName;
};

// Holds flows back as long as it is in the blockade service.
class IBlockadeToken {
public:
    virtual ~IBlockadeToken() = default;
    // Who holds it. None where that is no target, or has ended.
    virtual const Target *Owner() const = 0;
    // Which kinds of flows, as bits.
    virtual int Mask() const = 0;
    virtual BlockadeTokenInfo GetInfo() const = 0;
    virtual std::string ToString() const = 0;
};

// A token that names who holds it, and leaves the service with its end.
class BlockadeToken : public IBlockadeToken {
public:
    // It may have no owner.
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

// The names of the bits that are set, as in "Input, Loading"; the number where a bit has no name.
std::string FlagsText(const EnumType &type, int flags);

// A token whose kinds are told by name.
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
