#include "app/start_up.h"
#include "core/profile_services.h"
#include "ui/binding/data_bind_context.h"
#include "ui/wallet/wallet_context.h"

void startUp::walletBar() {
    service<IModel>().getRootContext().set(
        "wallet", std::make_shared<WalletContext>(service<IPlayerCoinsManager>(), service<IPlayerPersistenceManager>()));
}
