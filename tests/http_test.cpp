#include "engine/desktop.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <chrono>
#include <mutex>
#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// In place of the system's, whose look-up nobody can end while the name servers are silent. Addresses in digits need none.
extern "C" int getaddrinfo(const char*, const char*, const addrinfo*, addrinfo**) {
    std::this_thread::sleep_for(std::chrono::seconds(20));
    return EAI_AGAIN;
}

namespace {

// Answers each request by the path it asks for.
class Server {
public:
    Server() : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(socket, reinterpret_cast<sockaddr*>(&address), size);
        listen(socket, 16);
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        accepting = std::jthread([this] {
            for (int client; (client = accept(socket, nullptr, nullptr)) >= 0;)
                clients.emplace_back([this, client] { serve(client); });
        });
    }
    ~Server() {
        shutdown(socket, SHUT_RDWR);
        accepting.join();
        isOver = true;
        clients.clear();
        close(socket);
    }
    std::string at(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
    std::string lastRequest() {
        const std::lock_guard lock(guard);
        return last;
    }
private:
    void serve(int client) {
        std::string request;
        char bytes[4096];
        const auto isWhole = [&] {
            const std::size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
            if (head == std::string::npos) return false;
            return request.size() >= head + 4 + (length < head ? std::stoul(request.substr(length + 16)) : 0);
        };
        while (!isWhole()) {
            const ssize_t count = recv(client, bytes, sizeof bytes, 0);
            if (count <= 0) break;
            request.append(bytes, count);
        }
        {
            const std::lock_guard lock(guard);
            last = request;
        }
        const auto asks = [&](const char* path) { return request.find(std::string(" ") + path + " ") != std::string::npos; };
        const auto answer = [&](const std::string& text) { send(client, text.data(), text.size(), MSG_NOSIGNAL); };
        if (asks("/typed"))
            answer("HTTP/1.1 200 OK\r\nContent-Type: application/gzip\r\nContent-Length: 4\r\n\r\n" +
                   std::string("\x1f\x8b\0z", 4));
        else if (asks("/untyped"))
            answer("HTTP/1.1 404 Not Found\r\nContent-Length: 2\r\n\r\nno");
        else if (asks("/torn"))
            answer("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
        else if (asks("/long"))
            answer("HTTP/1.1 200 OK\r\n\r\n" + std::string(2 << 20, ' '));
        else if (asks("/trickling"))
            for (answer("HTTP/1.1 200 OK\r\n\r\n"); !isOver; std::this_thread::sleep_for(std::chrono::milliseconds(50)))
                answer(" ");
        else if (asks("/silent"))
            while (!isOver) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        close(client);
    }
    int socket, port = 0;
    std::atomic<bool> isOver = false;
    std::mutex guard;
    std::string last;
    std::vector<std::jthread> clients;
    std::jthread accepting;
};

struct Owner : Tracked {};

struct HttpTest : testing::Test {
    Server server;
    std::unique_ptr<Http> http = curlHttp(60); // a busy machine may take seconds for an answer
    std::vector<HttpReply> replies;
    std::function<void(HttpReply)> keep = [this](HttpReply reply) { replies.push_back(std::move(reply)); };

    void waitFor(std::size_t count, float seconds = 60) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
        while (replies.size() < count && std::chrono::steady_clock::now() < end) {
            http->update();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    }
};

TEST_F(HttpTest, HandsOverWhatCame) {
    Owner owner;
    http->send(owner, {"POST", server.at("/typed"), R"({"t":1})"}, keep);
    EXPECT_TRUE(replies.empty());
    waitFor(1);
    ASSERT_EQ(replies.size(), 1u);
    EXPECT_EQ(replies[0].status, 200);
    EXPECT_EQ(replies[0].contentType, "application/gzip");
    EXPECT_EQ(replies[0].body, std::string("\x1f\x8b\0z", 4));
    const std::string request = server.lastRequest();
    EXPECT_NE(request.find("POST /typed"), std::string::npos);
    EXPECT_NE(request.find("Content-Type: application/json\r\n"), std::string::npos);
    EXPECT_TRUE(request.ends_with("\r\n\r\n{\"t\":1}"));

    http->send(owner, {"GET", server.at("/untyped"), ""}, keep);
    waitFor(2);
    ASSERT_EQ(replies.size(), 2u);
    EXPECT_EQ(replies[1].status, 404);
    EXPECT_EQ(replies[1].contentType, std::nullopt);
    EXPECT_EQ(replies[1].body, "no");
}

TEST_F(HttpTest, NoReplyIsEndless) {
    Owner owner;
    http->send(owner, {.address = server.at("/long"), .body = {}}, keep);
    http->send(owner, {.address = server.at("/trickling"), .body = {}, .timeLimit = 2}, keep);
    waitFor(2, 20);
    ASSERT_EQ(replies.size(), 2u);
    for (const HttpReply& reply : replies) EXPECT_TRUE(reply.status == 0 && reply.body.empty() && !reply.error.empty());
}

TEST_F(HttpTest, EveryFailureEndsInOneCall) {
    http = curlHttp(1);
    Owner owner;
    for (const std::string& address : {server.at("/torn"), server.at("/silent"), std::string("http://127.0.0.1:1/"),
                                       std::string("file:///etc/hostname"), std::string("no address")})
        http->send(owner, {"POST", address, "{}"}, keep);
    waitFor(5);
    for (int i = 0; i < 20; ++i) http->update();
    ASSERT_EQ(replies.size(), 5u);
    for (const HttpReply& reply : replies) {
        EXPECT_EQ(reply.status, 0);
        EXPECT_EQ(reply.body, "");
        EXPECT_NE(reply.error, "");
    }
}

TEST_F(HttpTest, NobodyWaitsForASilentNameServer) {
    http = curlHttp(1);
    Owner owner;
    const auto start = std::chrono::steady_clock::now();
    http->send(owner, {.address = "http://unknown.example/", .body = {}}, keep);
    waitFor(1);
    EXPECT_EQ(replies.size(), 1u);
    http->send(owner, {.address = "http://unknown.example/", .body = {}}, keep);
    http->update();
    http.reset(); // the game is closed
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(15));
}

TEST_F(HttpTest, TellsNobodyWhoIsGone) {
    auto first = std::make_unique<Owner>();
    Owner second;
    int told = 0;
    http->send(*first, {"POST", server.at("/typed"), "{}"}, [&](HttpReply) { ++told; });
    http->send(*first, {"POST", server.at("/silent"), "{}"}, [&](HttpReply) { ++told; });
    http->update();
    first.reset();
    // Whoever is told may ask again at once.
    http->send(second, {"POST", server.at("/typed"), "{}"}, [&](HttpReply reply) {
        keep(reply);
        http->send(second, {"POST", server.at("/untyped"), "{}"}, keep);
    });
    waitFor(2);
    EXPECT_EQ(replies.size(), 2u);
    EXPECT_EQ(told, 0);
}

}
