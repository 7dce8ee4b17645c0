#pragma once

#include "ComplianceSdk/ComplianceState.h"

// The table that says what each age class may do, and what opting out takes away.
namespace Kelvane::ComplianceSdk {

class IPermissions {
public:
    virtual ~IPermissions() = default;
    // Returns the value in the table of permissions, or defaultValue if there is none.
    virtual PermissionValue Check(PermissionName name, AgeClass ageClass, PermissionValue defaultValue) const = 0;
    virtual PermissionValue Check(PermissionName name, ComplianceOption option, PermissionValue defaultValue) const = 0;
};

struct PermissionData {
    static void Describe(TypeDescription<PermissionData> type);

    std::map<AgeClass, PermissionValue> AgeGate;
    // For each option, the value that applies to a player who has opted out of it.
    OptionMap Compliance;
};
using PermissionTable = std::map<PermissionName, PermissionData>;

// One permission's values for the three age classes, as numbers.
struct Permission {
    static void Describe(TypeDescription<Permission> type);

    int32_t Child = 0;
    int32_t Teen = 0;
    int32_t Adult = 0;
};

class AbstractPermissions : public IPermissions {
public:
    PermissionValue Check(PermissionName name, AgeClass ageClass, PermissionValue defaultValue) const override;
    PermissionValue Check(PermissionName name, ComplianceOption option, PermissionValue defaultValue) const override;

protected:
    // Logs an error for each permission that the table lacks.
    explicit AbstractPermissions(PermissionTable loaded);

private:
    const PermissionTable permissions;
};

// The game's table, content/kv-settings/permissions.json. Without one nothing is permitted.
class HostsidePermissions final : public AbstractPermissions {
public:
    HostsidePermissions() : AbstractPermissions(Load()) {}

private:
    static PermissionTable Load();
};

// The table that is built into the library: everything for adults, and nothing for anybody else.
class Permissions final : public AbstractPermissions {
public:
    Permissions() : AbstractPermissions(Load()) {}

private:
    static PermissionTable Load();
};

}
