import { MapPin } from "lucide-preact";
import type { ComponentChildren } from "preact";
import type { App } from "../../app";
import { formatZipCode } from "../../foundation/documents";
import { formatMoney } from "../../foundation/money";
import {
  type FreightSelection,
  getFreightMessage,
  type PickupOffer,
} from "../../order/showrooming/FreightSelection";
import { storeMapAddrress } from "../storeMap";

interface Props<Offer> {
  app: App;
  offers: Offer[];
  /** Without this function the offers are only shown. */
  choose?(offer: Offer): void;
  chosen?: FreightSelection | undefined;
}

export function Shipments({ app, offers, choose, chosen }: Props<FreightSelection>) {
  return (
    <ul class="rows">
      {offers.map((offer) => (
        <li key={offer}>
          <Offer choose={choose && (() => choose(offer))} isChosen={offer === chosen}>
            <span class="shipment">
              <b>{offer.description.replace("Entrega", "")}</b>
              <strong>{offer.price ? formatMoney(offer.price) : "GRÁTIS"}</strong>
              <Message app={app} freight={offer} />
            </span>
          </Offer>
        </li>
      ))}
    </ul>
  );
}

export function Pickups({ app, offers, choose }: Props<PickupOffer>) {
  return (
    <>
      <h2>Lojas disponíveis para retirada</h2>
      <ul class="rows">
        {offers.map((offer) => {
          const name = offer.storeName || "Loja";
          return (
            <li key={offer} class="pickup">
              <Offer choose={choose && (() => choose(offer))}>
                <span>
                  <b>{name}</b>
                  <Address {...offer.store} />
                  <Message app={app} freight={offer} />
                </span>
              </Offer>
              <button
                type="button"
                aria-label={`Mapa: ${name}`}
                aria-expanded={offer.showsMap === true}
                onClick={() => {
                  offer.showsMap = !offer.showsMap;
                }}
              >
                <MapPin />
              </button>
              {offer.showsMap && (
                <iframe class="map" src={storeMapAddrress(offer.store)} title={`Mapa: ${name}`} />
              )}
            </li>
          );
        })}
      </ul>
    </>
  );
}

/** The place to which the products go. */
export function Destination({ isPickup, zipCode }: { isPickup: boolean; zipCode: string | undefined }) {
  if (isPickup) return <h2>Retirada em Loja</h2>;
  return (
    <h2>
      Entrega para o CEP: <span class="zip-code">{formatZipCode(zipCode)}</span>
    </h2>
  );
}

/** The chosen way of delivery for all products. */
export function ChosenFreight({ app, freight }: { app: App; freight: FreightSelection }) {
  const { description, price, storeName } = freight;
  return (
    <p>
      <b>{description}</b> {storeName} {price ? <strong>{formatMoney(price)}</strong> : null}
      <Message app={app} freight={freight} />
    </p>
  );
}

interface OfferProps {
  choose: (() => void) | undefined;
  isChosen?: boolean;
  children: ComponentChildren;
}

function Offer({ choose, isChosen, children }: OfferProps) {
  if (!choose) return <div>{children}</div>;
  return (
    <button type="button" aria-pressed={isChosen} onClick={choose}>
      {children}
    </button>
  );
}

function Address({ address }: PickupOffer["store"]) {
  const { city, neighborhood, postalCode, state, streetAddress } = address ?? {};
  return (
    <small>
      {streetAddress}
      <br />
      {[city, neighborhood].filter(Boolean).join(", ")}
      <br />
      {state} {formatZipCode(postalCode)}
    </small>
  );
}

function Message({ app, freight }: { app: App; freight: FreightSelection }) {
  return <small class="freight-message">{getFreightMessage(app, freight)}</small>;
}
