/*
 * Tells whether the machine has a network and whether a host answers, by beginning TCP connections
 * that don't block. `ping` puts a connection into `waiting`; `update` has to be called regularly,
 * looks at each one without waiting and calls back for those that answered. A ping that fails or
 * is pushed out ends without a callback.
 */
#include "desktop.h"

#include <algorithm>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr const char* ANY_PORT = "443";
constexpr std::size_t MOST_PINGS = 8; // silent hosts keep their socket until newer pings push it out

// Real pings need rights that a game doesn't have. A host that accepts or refuses a connection is just as reachable.
class DesktopReachability : public Reachability {
public:
    ~DesktopReachability() override {
        for (const Ping& ping : waiting) close(ping.socket);
    }

    bool isReachable(const std::string& host) override {
        // This machine reaches itself even with no network up.
        if (host.starts_with("127.")) return true;
        ifaddrs* all = nullptr;
        if (getifaddrs(&all) != 0) return false;
        bool isUp = false;
        for (const ifaddrs* one = all; one; one = one->ifa_next) {
            const bool hasAddress =
                one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
            // One running interface with an IPv4 or IPv6 address is enough; loopback is left out
            // because it runs without a network too.
            isUp |= hasAddress && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        }
        freeifaddrs(all);
        return isUp;
    }

    void ping(Tracked& owner, std::string host, std::function<void()> answered) override {
        addrinfo wanted{}, *address = nullptr;
        wanted.ai_socktype = SOCK_STREAM;
        wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV; // looking up a name could take seconds
        const std::size_t colon = host.find(':');
        const bool hasPort = colon != std::string::npos;
        const std::string port = hasPort ? host.substr(colon + 1) : ANY_PORT;
        if (getaddrinfo(host.substr(0, colon).c_str(), port.c_str(), &wanted, &address) != 0) return;
        const int socket = ::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        // A socket that doesn't block usually reports EINPROGRESS here, which is a begun
        // connection and no failure.
        const bool isBegun = socket >= 0 && (connect(socket, address->ai_addr, address->ai_addrlen) == 0 || errno == EINPROGRESS);
        freeaddrinfo(address);
        if (isBegun) {
            // New pings go to the back, so the front is the oldest.
            if (waiting.size() == MOST_PINGS) drop(waiting.begin());
            waiting.push_back({owner.life(), std::move(answered), socket, hasPort});
        } else if (socket >= 0)
            close(socket);
    }

    void update() override {
        std::vector<Ping> answered;
        for (auto ping = waiting.begin(); ping != waiting.end();) {
            pollfd state{ping->socket, POLLOUT, 0};
            // Zero means still connecting. Success and failure both end the wait, and SO_ERROR
            // then tells them apart.
            if (poll(&state, 1, 0) == 0) {
                ++ping;
                continue;
            }
            int error = 0;
            socklen_t size = sizeof error;
            getsockopt(ping->socket, SOL_SOCKET, SO_ERROR, &error, &size);
            if (error == 0 || (error == ECONNREFUSED && !ping->mustListen)) answered.push_back(*ping);
            ping = drop(ping);
        }
        // Called only after the loop, since a callback may begin another ping and so change
        // `waiting` under the iterator. Each owner is asked for just before its call, as an
        // earlier callback may have ended it.
        for (const Ping& ping : answered)
            if (isAlive(ping.owner)) ping.answered();
    }
private:
    struct Ping {
        Life owner;
        std::function<void()> answered;
        int socket;
        bool mustListen;
    };
    std::vector<Ping>::iterator drop(std::vector<Ping>::iterator ping) {
        close(ping->socket);
        return waiting.erase(ping);
    }
    std::vector<Ping> waiting;
};

}

std::unique_ptr<Reachability> desktopReachability() { return std::make_unique<DesktopReachability>(); }
