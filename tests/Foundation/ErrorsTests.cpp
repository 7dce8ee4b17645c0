/*
 * Checks what errors carry with them: their kind, message, stack and cause. Errors are mostly
 * passed as std::exception_ptr, as they would be when stored and thrown again later. Describe and
 * MessageOf must also cope with exceptions that aren't of the program's own kinds.
 */
#include "Foundation/Errors.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::StartsWith;

// Exported and never inlined, so that it can be found on the stack.
[[gnu::noinline]] std::exception_ptr FailDeepInside() { return std::make_exception_ptr(FormatError("bad text")); }

TEST(Errors, KeepsKindMessageAndStackWhenStoredAndThrownAgain) {
    const std::exception_ptr stored = FailDeepInside();
    try {
        std::rethrow_exception(stored);
        FAIL();
    } catch (const FormatError &error) {
        EXPECT_EQ(error.Message(), "bad text");
        // FailDeepInside has long returned when the error is thrown again, so the stack must be
        // taken when the error is made. The frames of making it are left out.
        EXPECT_THAT(error.StackText(), StartsWith("  at FailDeepInside()"));
        EXPECT_THAT(error.StackText(), HasSubstr("\n  at main"));
    }
}

TEST(Errors, DescribesEveryCause) {
    // A standard exception may stand at the end of the chain. Causes are written from the
    // outermost inwards, with dots between namespaces.
    const auto foreign = std::make_exception_ptr(std::runtime_error("disk full"));
    const auto middle = std::make_exception_ptr(InvalidOperationError("cannot save", foreign));
    const std::string text = Describe(std::make_exception_ptr(OverflowError("too many", middle)));
    EXPECT_THAT(text, StartsWith("OverflowError: too many\n"));
    EXPECT_THAT(text, HasSubstr("\ncaused by InvalidOperationError: cannot save\n"));
    EXPECT_THAT(text, HasSubstr("\ncaused by std.runtime_error: disk full"));
}

TEST(Errors, GivesAMessageForAnythingThrown) {
    EXPECT_EQ(MessageOf(std::make_exception_ptr(ArgumentMissingError("json"))), "Missing argument: json");
    // An int has no message, so the name of its type stands in.
    EXPECT_EQ(MessageOf(std::make_exception_ptr(3)), "int");
    EXPECT_EQ(MessageOf(nullptr), "");
}

TEST(Errors, RequireRejectsNone) {
    const int *none = nullptr;
    EXPECT_THROW(Require(none, "player"), MissingReferenceError);
}
