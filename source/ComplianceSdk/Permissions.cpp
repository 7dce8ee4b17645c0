/*
 * Looks up the value of a permission for an age class or an option, in a table that is fixed at
 * construction. The two concrete classes differ only in their Load, whose result goes to the base
 * constructor. Both Check overloads then search the table through RuleOf.
 */
#include "ComplianceSdk/Permissions.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/Prefs.h"

namespace Kelvane::ComplianceSdk {

AbstractPermissions::AbstractPermissions(PermissionTable loaded) : permissions(std::move(loaded)) {
    // A gap is only logged, not filled: Check later returns the caller's default for it.
    for (const auto &item : EnumType::Of<PermissionName>().Items()) {
        if (!permissions.contains(PermissionName(item.number)))
            CommonSdk::LoggerManager::GetLogger("Kelvane.ComplianceSdk.AbstractPermissions")
                .Error("Age Gate Permissions missing an entry for {0}", item.name);
    }
}

// The pointer to member chooses which of the two maps is searched, so one function serves both
// kinds of key. A permission without a row and a row without the key both give defaultValue.
template <typename Key>
static PermissionValue RuleOf(const PermissionTable &table, PermissionName name,
                              std::map<Key, PermissionValue> PermissionData::*rules, Key key,
                              PermissionValue defaultValue) {
    const auto data = table.find(name);
    return data != table.end() && (data->second.*rules).contains(key) ? (data->second.*rules).at(key) : defaultValue;
}

PermissionValue AbstractPermissions::Check(PermissionName name, AgeClass ageClass, PermissionValue defaultValue) const {
    return RuleOf(permissions, name, &PermissionData::AgeGate, ageClass, defaultValue);
}

PermissionValue AbstractPermissions::Check(PermissionName name, ComplianceOption option,
                                           PermissionValue defaultValue) const {
    return RuleOf(permissions, name, &PermissionData::Compliance, option, defaultValue);
}

// Static, since it runs to produce the base constructor's argument, before the object is built.
PermissionTable HostsidePermissions::Load() { return CommonSdk::KelvanePrefs::Get<PermissionTable>("permissions"); }

// Compliance stays empty, so with this table a check of an option gives the caller's default.
PermissionTable Permissions::Load() {
    PermissionTable table;
    for (const auto &item : EnumType::Of<PermissionName>().Items())
        table[PermissionName(item.number)].AgeGate = {{AgeClass::Adult, PermissionValue::Permitted},
                                                      {AgeClass::Teen, PermissionValue::Restricted},
                                                      {AgeClass::Child, PermissionValue::Restricted}};
    return table;
}

void PermissionData::Describe(TypeDescription<PermissionData> type) {
    type.Field<&PermissionData::AgeGate>("AgeGate").Field<&PermissionData::Compliance>("Compliance");
}

void Permission::Describe(TypeDescription<Permission> type) {
    type.Field<&Permission::Child>("child").Field<&Permission::Teen>("teen").Field<&Permission::Adult>("adult");
}

}
