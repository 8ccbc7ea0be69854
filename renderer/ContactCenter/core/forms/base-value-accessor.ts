import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ControlValueAccessor } from '@angular/forms';
import { BehaviorSubject, distinctUntilChanged, filter, map, skip } from 'rxjs';

/** `isExternal` is true if the form has set the value, and false if the user has changed it. */
type Entry<T> = { value: T | null; isExternal: boolean };

/**
 * The base class of form controls. Notifies the form when the user changes the value, but not when
 * the form itself sets the value.
 */
@Directive()
export abstract class BaseValueAccessor<T> implements ControlValueAccessor, OnInit {
  protected readonly destroyRef = inject(DestroyRef);
  private readonly __value$ = new BehaviorSubject<Entry<T>>({ value: null, isExternal: false });
  protected readonly _value$ = this.__value$.pipe(map(({ value }) => value));

  protected onChange: (value: T | null) => void = () => {};
  protected onTouched: (value: T | null) => void = () => {};

  /** Subclasses must call `super.ngOnInit()`, or the form doesn't get the user's changes. */
  ngOnInit(): void {
    const toJson = ({ value }: Entry<T>) => JSON.stringify(value);
    const entriesAfterInitial$ = this.__value$.pipe(skip(1));
    const changes$ = entriesAfterInitial$.pipe(distinctUntilChanged(Object.is, toJson));
    const userChanges$ = changes$.pipe(filter(({ isExternal }) => !isExternal));
    userChanges$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(({ value }) => {
      this.onChange(value);
      this.onTouched(value);
    });
  }

  writeValue(value: T | null): void {
    const isExternal = true;
    this._setValue(value, isExternal);
  }

  registerOnChange(onChange: (value: T | null) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: (value: T | null) => void): void {
    this.onTouched = onTouched;
  }

  protected _setValue(value: T | null, isExternal = false): void {
    this.__value$.next({ value, isExternal });
  }
}
