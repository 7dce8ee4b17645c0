#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "CommonSdk/Utils/APIError.h"

// A club is changed by a list of operations on the paths of its document, which the service applies whole or not at
// all.
namespace Kelvane::ClubsSdk {

enum class OperationType : int32_t { Add, Replace, Remove };

class PatchError : public CommonSdk::APIError {
public:
    explicit PatchError(std::string message) : APIError(std::move(message)) {}
};
struct EmptyPatchOperationError : PatchError {
    EmptyPatchOperationError() : PatchError("Empty operation in patch") {}
};
struct EmptyPatchPathError : PatchError {
    EmptyPatchPathError() : PatchError("Empty path in patch") {}
};
struct EmptyPatchDataError : PatchError {
    EmptyPatchDataError() : PatchError("Empty data in patch") {}
};

class OperationPatch {
public:
    OperationPatch() = default;
    OperationPatch(OperationType newOp, std::string newPath);
    // The value must not be null.
    OperationPatch(OperationType newOp, std::string newPath, Value newValue);

    void Validate() const;
    static void Describe(TypeDescription<OperationPatch> type);

    std::string Op;

private:
    std::string path;
    Value value;
};

// Throws an InvalidOperationError unless the value is null, a list or a dictionary.
void IsValidObject(const Value &obj);

// A change of the data that the game keeps in a club or a member, by a path within this data.
struct ModificationOperation {
    static constexpr std::string_view BasePath = "/";

    ModificationOperation(OperationType type, std::string_view path, Foundation::Value value = {});
    bool IsRoot() const { return Path == BasePath; }

    OperationType Type;
    // Begins with "/".
    std::string Path;
    Foundation::Value Value;
};

struct Modifications {
    static constexpr std::string_view BasePath = ModificationOperation::BasePath;
    std::vector<ModificationOperation> ModificationOperations;
};

// New values of a club's attributes, by their keys.
struct ClubProperties {
    Dictionary Properties;
};

// A list of patches for a club. Each function makes the patches for one action. Its parameter `data` must not be null.
struct ClubOperation {
    using Id = const std::string &;

    static ClubOperation CreateJoinClubOperation(Id playerId, const Value &data);
    static ClubOperation CreateRequestToJoinOperation(Id playerId, const Value &data);
    static ClubOperation CreateAcceptInviteOperation(Id playerId, const Value &data);
    static ClubOperation CreateDeclineInviteOperation(Id playerId);
    // Turns the player's request into an invitation, with which he can then join.
    static ClubOperation CreateAcceptRequestOperation(Id playerId, const Value &data);
    static ClubOperation CreateInviteOperation(Id playerId, const Value &data);
    static ClubOperation CreateUnInviteOperation(Id playerId) { return CreateDeclineInviteOperation(playerId); }
    static ClubOperation CreateDeclineRequestOperation(Id playerId);
    static ClubOperation CreateUpdateRankOperation(Id playerId, UserRank newRank);
    static ClubOperation CreateKickOperation(Id playerId);
    static ClubOperation CreateBanOperation(Id playerId, const Value &data);
    static ClubOperation CreateUnBanOperation(Id playerId);
    static ClubOperation CreateUpdateUserDataOperation(Id playerId, const Modifications &modifications);
    static ClubOperation CreateUpdateClubDataOperation(const Modifications &modifications);
    static ClubOperation CreateChangeClubAttributesOperation(const ClubProperties &clubProperties);
    static ClubOperation CreateLeaveOperation(Id playerId) { return CreateKickOperation(playerId); }
    static ClubOperation CreateClubOperation(std::vector<OperationPatch> patches) { return {std::move(patches)}; }

    std::vector<OperationPatch> Patches;
};

}
