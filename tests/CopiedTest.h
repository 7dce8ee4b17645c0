#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Hostside/Device/ProcessCopy.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <sys/wait.h>
#include <unistd.h>

// What takes long to make, such as a started game, can be made once for several tests: each then runs in a copy of the
// process, and leaves nothing behind.
namespace CopiedTests {

// While there is a model, its process-wide state outlives the present test. This ends both.
inline std::function<void()> endModel;

inline void EndModel() {
    if (endModel)
        std::exchange(endModel, nullptr)();
}

// How GoogleTest names the classes of all tests that run in copies.
inline std::vector<std::string> &MangledClasses() {
    static std::vector<std::string> classes;
    return classes;
}

inline bool AreCopied(const testing::TestSuite &suite) {
    const std::string name = std::string(suite.name()) + "_" + suite.GetTestInfo(0)->name() + "_Test";
    const std::string mangled = std::to_string(name.size()) + name;
    return std::ranges::any_of(MangledClasses(), [&](std::string_view known) {
        return known.ends_with(mangled) || known.ends_with(mangled + "E");
    });
}

// In the copy: tells the original what the test has found, and ends.
class Reporter : public testing::EmptyTestEventListener {
public:
    explicit Reporter(int pipe) : pipe(pipe) {}

private:
    void OnTestEnd(const testing::TestInfo &test) override {
        const List parts;
        for (int i = 0; i < test.result()->total_part_count(); ++i) {
            const testing::TestPartResult &part = test.result()->GetTestPartResult(i);
            parts.Add(List{int32_t(part.type()), part.file_name() ? part.file_name() : "", part.line_number(),
                           part.message()});
        }
        const std::string text = Json::Stringify(parts);
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t count = write(pipe, text.data() + sent, text.size() - sent);
            if (count <= 0)
                std::abort();
            sent += size_t(count);
        }
        // With the check for leaks.
        std::exit(0);
    }

    const int pipe;
};

// In the original: a test that finds the same.
class Reported : public testing::Test {
public:
    Reported(std::string text, int status) : text(std::move(text)), status(status) {}

private:
    void TestBody() override {
        if (!text.empty()) {
            for (const Value &part : Json::Parse(text).AsList()) {
                const List fields = part.AsList();
                GTEST_MESSAGE_AT_(std::string(fields[1].AsText()).c_str(), Convert<int32_t>(fields[2]),
                                  std::string(fields[3].AsText()).c_str(),
                                  testing::TestPartResult::Type(Convert<int32_t>(fields[0])));
            }
        }
        if (WIFSIGNALED(status))
            ADD_FAILURE() << "It ended with signal " << WTERMSIG(status);
        else if (text.empty() || status != 0)
            ADD_FAILURE() << "It ended with " << WEXITSTATUS(status);
    }

    const std::string text;
    const int status;
};

// Runs the present test in a copy. Answers null there, and in the original what stands for the test once it is over.
inline testing::Test *RunInCopy() {
    int pipe[2];
    if (::pipe(pipe) != 0)
        throw InvalidOperationError("There is no pipe");
    const pid_t copy = CopyProcess();
    if (copy == 0) {
        close(pipe[0]);
        testing::TestEventListeners &listeners = testing::UnitTest::GetInstance()->listeners();
        delete listeners.Release(listeners.default_result_printer());
        listeners.Append(std::make_unique<Reporter>(pipe[1]).release());
        return nullptr;
    }
    close(pipe[1]);
    std::string text;
    char buffer[4096];
    for (ssize_t count; (count = read(pipe[0], buffer, sizeof buffer)) > 0;)
        text.append(buffer, size_t(count));
    close(pipe[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    return std::make_unique<Reported>(std::move(text), status).release();
}

}
