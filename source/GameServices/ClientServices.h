#pragma once

// Forward declarations of the services that the client hands out.

// clang-format off
namespace gs::analytics { class Analytics; }
namespace gs::async { class AsyncOpHandler; }
namespace gs::chat { class ChatManager; }
namespace gs::clan { class ClanManager; }
namespace gs::configuration { class Configuration; struct ConfigChangedArgs; struct ClientPollConfigResult; }
namespace gs::configurationv2 { class ConfigurationV2; }
namespace gs::connection::checker { struct ConnectionStatusEventArgs; }
namespace gs::crm { class CustomerRelationshipManager; }
namespace gs::currency { class Wallet; }
namespace gs::di { class Injector; }
namespace gs::display { class DisplayManager; }
namespace gs::dlc { class DLC; }
namespace gs::events { class ServerEvents; }
namespace gs::friends { class FriendManager; }
namespace gs::gifting { class Gifting; }
namespace gs::id { class IdentityManager; }
namespace gs::idmapper { class IdMapper; }
namespace gs::inbox { class Inbox; }
namespace gs::inboxV2 { class InboxV2; }
namespace gs::leaderboard { class LeaderboardManager; }
namespace gs::mvcc { class SocialStateResolutionManager; }
namespace gs::persist { class Persistence; }
namespace gs::pvp { class PVPEventManager; }
namespace gs::quest { class QuestManager; }
namespace gs::rating { class Rating; }
namespace gs::reward { class RewardManager; }
namespace gs::servertime { class ServerTime; }
namespace gs::skirmish { class SkirmishManager; }
namespace gs::state { class StateManager; struct StateEventArgs; struct StateExceptionArgs; struct MigrationResult; }
namespace gs::trading { class Trading; }
// clang-format on
