// The server's program, over a real socket.
#include "engine/binary.h"
#include "engine/desktop.h"
#include "engine/text.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

class Program { // of the server, on a free port, for as long as this lives
public:
    Program() {
        int ends[2];
        if (pipe(ends) != 0) return;
        process = fork();
        if (process == 0) {
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]), close(ends[1]);
            const auto path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game-server";
            execl(path.c_str(), path.c_str(), "--port", "0", nullptr);
            _exit(127);
        }
        close(ends[1]);
        output = fdopen(ends[0], "r");
        setvbuf(output, nullptr, _IONBF, 0); // or hasLine() would miss what has been read ahead
        address = line();
        address = address.substr(std::min(address.find("http"), address.size()));
    }
    ~Program() {
        if (process > 0) kill(process, SIGTERM), waitpid(process, nullptr, 0); // -1, where none could begin, means all
        if (output) fclose(output);
    }
    std::string line() {
        char text[500] = "";
        if (!fgets(text, sizeof text, output)) return "";
        return std::string(text).substr(0, std::string_view(text).find('\n'));
    }
    bool hasLine() const {
        pollfd written{fileno(output), POLLIN, 0};
        return poll(&written, 1, 0) > 0 && written.revents & POLLIN; // not when the program has ended
    }
    std::string address;

private:
    pid_t process = 0;
    FILE* output = nullptr;
};

struct SocketTest : testing::Test {
    struct Player : Tracked {
    } player;
    Program program;
    std::unique_ptr<Http> http = waitingHttp(curlHttp(), 10);
    std::vector<HttpReply> replies;

    void send(const std::string& path, std::string body = {}, std::string type = "application/json") {
        HttpRequest request{"POST", program.address + "/" + path, std::move(body), std::move(type)};
        if (path == "json") request.method = "GET";
        http->send(player, std::move(request), [this](HttpReply reply) { replies.push_back(std::move(reply)); });
    }
    HttpReply ask(const std::string& path, std::string body = {}, std::string type = "application/json") {
        replies.clear();
        send(path, std::move(body), std::move(type));
        http->update();
        return replies.empty() ? HttpReply{-1, "", "", ""} : replies[0];
    }
};

}

TEST_F(SocketTest, CarriesEveryKindOfReply) {
    ASSERT_TRUE(program.address.starts_with("http://127.0.0.1:"));
    const HttpReply usual = ask("json");
    EXPECT_EQ(usual.status, 200);
    EXPECT_EQ(usual.contentType, "application/json");
    EXPECT_EQ(ask("getLevels", "{}").status, 400);
    EXPECT_EQ(ask("nothing").status, 404);
    EXPECT_TRUE(program.line().ends_with(" json HTTP 200"));

    // As curl sends it, with a name as long as a whole profile
    const std::string profile = R"({"device":"a","profile":{"name":")" + std::string(20'000, 'x') + "\"}}";
    EXPECT_EQ(ask("test/put", profile, "application/x-www-form-urlencoded").status, 200);

    EXPECT_EQ(ask("test/answer", R"({"command":"json","times":1,"type":""})").status, 200);
    EXPECT_EQ(ask("json").contentType, std::nullopt);
    ask("test/answer", R"({"command":"json","times":1,"gzip":"packed"})");
    const HttpReply packed = ask("json");
    EXPECT_EQ(packed.contentType, "application/gzip");
    EXPECT_EQ(gunzip(packed.body), usual.body);
    ask("test/answer", R"({"command":"json","times":1,"close":true})");
    EXPECT_EQ(ask("json").status, 0);
    EXPECT_NE(replies[0].error, "");
    ask("test/answer", R"({"command":"json","times":1,"http":500})");
    EXPECT_EQ(ask("json").status, 500);
}

TEST_F(SocketTest, ListensToNoPageInABrowser) {
    for (const std::string header : {"Origin: https://anywhere.example", "Sec-Fetch-Site: cross-site"}) // browsers add them
        EXPECT_EQ(ask("test/put", R"({"settings":{}})", "text/plain\r\n" + header).status, 403);
    EXPECT_EQ(ask("test/put", R"({"settings":{}})", "text/plain").status, 200);
}

TEST_F(SocketTest, HoldsManyRepliesAndStillListens) {
    constexpr int MANY = 20, PATIENCE = 10'000; // frames of a millisecond
    ask("test/answer", concat(R"({"command":"json","times":)", MANY, R"(,"hold":true})"));
    replies.clear();
    http = curlHttp(60);
    const auto runUntil = [&](const auto& isDone) {
        for (int i = 0; i < PATIENCE && !isDone(); ++i) http->update(), usleep(1000);
    };
    for (int i = 0; i < MANY; ++i) send("json");
    int held = 0;
    runUntil([&] { // a request that came after the release would be held for good
        while (program.hasLine()) held += program.line().ends_with(" json held");
        return held == MANY;
    });
    EXPECT_EQ(held, MANY);
    EXPECT_EQ(replies.size(), 0u);
    send("test/release", R"({"command":"json"})");
    runUntil([&] { return replies.size() == MANY + 1; });
    EXPECT_EQ(replies.size(), MANY + 1u);
    for (const HttpReply& reply : replies) EXPECT_EQ(reply.status, 200) << reply.error;
}
