#pragma once

#include <string>
#include <vector>

namespace gs::crm::v3::actions::mappers {

// Names the class for one of the server's types of action.
class CustomerRelationshipActionDefinition {
public:
    CustomerRelationshipActionDefinition(std::string type, std::string classname)
        : type(std::move(type)), classname(std::move(classname)) {}

    const std::string &GetActionType() const { return type; }
    const std::string &GetClassname() const { return classname; }

private:
    std::string type;
    std::string classname;
};

// Adds the game's own types of actions to the client's, or replaces them.
class CustomerRelationshipActionsMapper {
public:
    virtual ~CustomerRelationshipActionsMapper() = default;
    virtual std::vector<CustomerRelationshipActionDefinition> GetDefinitions() const = 0;
};

}
