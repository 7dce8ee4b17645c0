#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Signal.h"

namespace gs::services {

struct InformationChangedArgs {};

// Describes this client to the backend: the app, the device, and identifiers that the game sets, which are saved.
class ClientInformation {
public:
    virtual ~ClientInformation() = default;

    // Does nothing if the identifier already equals the value. A missing identifier equals 0, false and null.
    virtual void SetIdentifier(std::string_view name, const Value &value) = 0;
    // Returns null if there is no such identifier.
    virtual Value GetIdentifier(std::string_view name) const = 0;
    template <typename T>
    T GetIdentifier(std::string_view name) const {
        const Value value = GetIdentifier(name);
        return value.IsNull() ? T() : Convert<T>(value);
    }

    // Returns everything that is known, in one new flat dictionary.
    virtual Dictionary GetMap() const = 0;
    Signal<ClientInformation, const InformationChangedArgs &> InformationChanged;

protected:
    void RaiseInformationChanged() { InformationChanged.Raise({}); }
};

}
