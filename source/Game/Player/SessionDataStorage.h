/*
 * Keeps named values in memory and converts them on reading to the type the caller asks for. Get()
 * and Set() both go through the virtual Values(), so an implementation only has to supply the
 * dictionary.
 */
#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Values that are kept until the app ends, and never saved.
class ISessionDataStorage {
public:
    virtual ~ISessionDataStorage() = default;
    // The default takes no part in deduction, so T must be written out, as in Get<float>(name, 0).
    template <typename T>
    T Get(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        const Value *value = Values().Find(name);
        return value ? Convert<T>(*value) : defaultValue;
    }
    void Set(std::string_view name, Value value) const { Values().Set(name, std::move(value)); }
    virtual const Dictionary &Values() const = 0;
};

class SessionDataStorage final : public ISessionDataStorage {
public:
    const Dictionary &Values() const override { return values; }

    static void Describe(TypeDescription<SessionDataStorage> type);

private:
    Dictionary values;
};

}
