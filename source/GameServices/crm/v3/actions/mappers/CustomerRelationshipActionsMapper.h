#pragma once

namespace gs::crm::v3::actions::mappers {

// Turns the actions of a campaign into the game's own.
class CustomerRelationshipActionsMapper {
public:
    virtual ~CustomerRelationshipActionsMapper() = default;
};

}
