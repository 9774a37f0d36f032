/*
 * Wraps another Http so that its update blocks until the requests made before it are answered,
 * their owners have died or their time has run out. `send` notes each request with a flag that its
 * answer sets, and `update` gives new ones a deadline and polls the wrapped Http while one is
 * still awaited.
 */
#include "desktop.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>

namespace {

using Now = std::chrono::steady_clock;

class WaitingHttp : public Http {
public:
    WaitingHttp(std::unique_ptr<Http> http, float longest) : http(std::move(http)), longest(longest) {}

    void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) override {
        // Shared, because the answer may come after the exchange was dropped, and because the
        // copies in `update` must see it.
        const auto isOver = std::make_shared<bool>(false);
        open.push_back({owner.life(), isOver, {}});
        http->send(owner, std::move(request), [isOver, ended = std::move(ended)](HttpReply reply) {
            *isOver = true;
            ended(std::move(reply));
        });
    }

    void update() override {
        for (Exchange& exchange : open) // loading a scene may take longer than an answer, so the time begins here
            if (!exchange.end) exchange.end = Now::now() + std::chrono::duration_cast<Now::duration>(longest);
        const std::vector<Exchange> begun = open; // what is asked during the update is answered in the next one
        const auto isAwaited = [](const Exchange& exchange) {
            return !*exchange.isOver && isAlive(exchange.owner) && Now::now() < *exchange.end;
        };
        http->update();
        while (std::ranges::any_of(begun, isAwaited)) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            http->update();
        }
        // A request past its deadline stays noted with its old end, so later updates don't wait
        // for it again.
        std::erase_if(open, [](const Exchange& exchange) { return *exchange.isOver || !isAlive(exchange.owner); });
    }

private:
    struct Exchange {
        Life owner;
        std::shared_ptr<bool> isOver;
        std::optional<Now::time_point> end;
    };
    std::unique_ptr<Http> http;
    const std::chrono::duration<float> longest;
    std::vector<Exchange> open;
};

}

std::unique_ptr<Http> waitingHttp(std::unique_ptr<Http> http, float longest) {
    return std::make_unique<WaitingHttp>(std::move(http), longest);
}
