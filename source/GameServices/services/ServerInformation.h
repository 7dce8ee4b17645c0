#pragma once

#include "GameServices/services/ClientInformation.h"

namespace gs::services {

// What the backend last said about this client.
class ServerInformation {
public:
    virtual ~ServerInformation() = default;

    // May be null.
    virtual Dictionary Cohort() const = 0;
    // A new dictionary with "clientId", "installTs" and the entries of Cohort(), as far as they are known.
    virtual Dictionary GetMap() const = 0;
    Signal<ServerInformation, const InformationChangedArgs &> InformationChanged;

protected:
    void RaiseInformationChanged() { InformationChanged.Raise({}); }
};

}
