/*
 * Keeps hasConnection up to date by pinging one host in an endless loop. created takes a first
 * value from the reachability service, started launches the loop, and listeners are told when the
 * result of a test differs from the one before.
 */
#include "net/connection_checker.h"
#include "core/application_constants.h"
#include "engine/services.h"
#include "engine/text.h"

namespace {
constexpr double TIMEOUT = 3;    // seconds
constexpr float TEST_PERIOD = 2; // from the end of one test to the next
constexpr int ATTEMPTS = 2;      // one lost ping is no lost connection
}

void ConnectionChecker::created() {
    hostToPing = EnvironmentLinks::HOST_TO_PING();
    hasConnection = engine().reachability.isReachable(hostToPing);
}

void ConnectionChecker::started() { start(testConnection()); }

Routine ConnectionChecker::testConnection() {
    // Empty at first, so the first test is reported whatever its result.
    for (std::optional<bool> previousConnectionStatus;;) {
        isTestPassed = false;
        co_await checkConnection();
        for (int attempt = 1; attempt < ATTEMPTS && !hasConnection; ++attempt) co_await checkConnection();
        // Means that the test is over, not that the host answered.
        isTestPassed = true;

        if (previousConnectionStatus != hasConnection) {
            onConnectionStatusChanged(hasConnection);
            engine().log.info(concat("[ConnectionChecker] Test passed. Connection status ", hasConnection ? "True" : "False"));
        }
        previousConnectionStatus = hasConnection;
        co_await seconds(TEST_PERIOD);
    }
}

Routine ConnectionChecker::checkConnection() {
    const int ping = ++currentPing;
    const double start = engine().clock.time;
    // If the answer to ping 3 arrives while ping 4 is awaited, 3 is stored, doesn't match, and the
    // wait goes on.
    engine().reachability.ping(*this, hostToPing, [this, ping] { answeredPing = ping; });
    co_await until([this, ping, start] { return answeredPing == ping || engine().clock.time - start > TIMEOUT; });
    hasConnection = answeredPing == ping;
}
