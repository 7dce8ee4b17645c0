#pragma once

namespace gs::crm {

// Runs the campaigns that the server directs.
class CustomerRelationshipManager {
public:
    virtual ~CustomerRelationshipManager() = default;
};

}
