#pragma once

#include <string_view>

// The service's names for kinds of assets, templates and actions.
namespace Kelvane::TavroSdk::Constants {

struct AssetType {
    static constexpr std::string_view CRM = "CRM";
    static constexpr std::string_view DLC = "DLC";
    static constexpr std::string_view FS = "FS";
};

struct TemplateId {
    static constexpr std::string_view ConfigChange = "raw-config-change";
    static constexpr std::string_view PVP = "raw-pvp";
    static constexpr std::string_view Leaderboard = "raw-leaderboard";
    static constexpr std::string_view Raw = "raw";
};

struct ActionType {
    static constexpr std::string_view ConfigChange = "configChange";
    static constexpr std::string_view PVP = "pvp";
    static constexpr std::string_view Leaderboard = "leaderboard";
    static constexpr std::string_view GemEvent = "gemEvent";
    static constexpr std::string_view TemplateSale = "prefabSale";
    static constexpr std::string_view Sale = "sale";
    static constexpr std::string_view WebLink = "webLink";
    static constexpr std::string_view Xpromo = "xpromo";
    static constexpr std::string_view Gift = "gift";
    static constexpr std::string_view MapBadge = "mapBadge";
    static constexpr std::string_view CrmCustomAction = "crmCustomAction";
};

}
